#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A plain encoder of DST frames: it writes what it is told to write and searches for nothing.

class BitWriter
{
public:
    void Write(unsigned nValue, int nBits);
    void WriteRice(int nValue, int nParameter);
    size_t GetCount() const { return m_bits.size(); }
    std::vector<uint8_t> GetBytes() const;   // the last one filled up with zeros

private:
    std::vector<bool> m_bits;
};

// The list of one channel, or of all: where its segments end is written, where the last one ends follows from the
// frame.
struct DstSegments
{
    std::vector<int> lengths;   // bytes; all but the last
    std::vector<int> tables;
};

// Which tables apply where: one list for all channels or one for each.
struct DstPlan
{
    std::vector<DstSegments> segments;
    bool bSameMapping = false;   // write the table numbers once
    int nResolution = 1;         // bytes
};

struct DstTable
{
    std::vector<int> values;
    int nMethod = -1;   // of coding; -1: plain
    int nRice = 0;
};

struct DstFrameSource
{
    int nChannels;
    int nFs44;
    DstPlan filterPlan;
    DstPlan ptablePlan;   // without segments: as for the filters
    std::vector<DstTable> filters;
    std::vector<DstTable> ptables;
    std::vector<bool> halfProbability;
};

// The samples are interleaved by byte, the earliest bit highest.
std::vector<uint8_t> EncodeDstFrame(const DstFrameSource& source, const std::vector<uint8_t>& samples);
