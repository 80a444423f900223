/*
 * Encodes DST frames for the decoder's tests from a plan that the caller gives, without looking
 * for good filters itself. EncodeDstFrame writes the header, the segments, the mappings and the
 * tables through BitWriter, then adds the arithmetic code that EncodeSamples makes of the sound. A
 * decoder repeats the same prediction, so the order of the fields and the rounding have to stay
 * exactly as they are.
 */
#include "tests/output/dsd/DstEncoder.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

namespace
{

class ArithmeticEncoder
{
public:
    // The range is between 2048 and 4095 on entry. With 4095 and a probability of 128, a zero gets
    // 15 * 128 = 1920 and a one keeps 2175. Below 2048 the range is doubled and a bit moves out
    // for each doubling, so 1920 becomes 3840.
    void Encode(bool bOne, unsigned nProbability)
    {
        const unsigned nZeroRange = (m_nRange >> 8 | (m_nRange >> 7 & 1)) * nProbability;
        if (bOne)
            m_nRange -= nZeroRange;
        else
        {
            m_nLow += m_nRange - nZeroRange;
            m_nRange = nZeroRange;
        }
        if (m_nLow >= 4096)
            Carry();
        for (; m_nRange < 2048; m_nRange *= 2)
            Shift();
    }
    std::vector<bool> Finish()
    {
        // Moves out the 12 bits that are still in m_nLow.
        for (int i = 0; i < 12; i++)
            Shift();
        return m_bits;
    }

private:
    // Adds one to the bits already written: ones at the end become zeros, and the zero before them
    // becomes a one, as 011 becomes 100.
    void Carry()
    {
        m_nLow -= 4096;
        auto p = m_bits.rbegin();
        for (; *p; p++)
            *p = false;
        *p = true;
    }
    void Shift()
    {
        m_bits.push_back(m_nLow >> 11);
        m_nLow = (m_nLow << 1) & 4095;
    }

    // The first bit is a zero that belongs to the output.
    std::vector<bool> m_bits{false};
    unsigned m_nLow = 0;
    unsigned m_nRange = 4095;
};

// 0 takes no bits and 5 takes three.
int CountBits(int nValue)
{
    return int(std::bit_width(unsigned(nValue)));
}

void WriteSegments(BitWriter& out, const DstPlan& plan, int nChannelBytes, int nMinimumBytes)
{
    out.Write(plan.segments.size() == 1, 1);
    bool bResolution = false;
    for (const DstSegments& segments : plan.segments)
    {
        // The last segment has no length of its own, and this keeps its minimum free.
        int nRoom = nChannelBytes - nMinimumBytes;
        for (int nLength : segments.lengths)
        {
            out.Write(0, 1);
            // The resolution is written once, before the first length of the plan. For a filter
            // plan at 64 * 44100 Hz the room is 4704 - 128 = 4576, which makes 13 bits.
            if (!bResolution)
                out.Write(unsigned(plan.nResolution), CountBits(nRoom));
            bResolution = true;
            // Lengths have to be multiples of the resolution. The field gets narrower as the room
            // shrinks.
            out.Write(unsigned(nLength / plan.nResolution), CountBits(nRoom / plan.nResolution));
            nRoom -= nLength;
        }
        out.Write(1, 1);
    }
}

void WriteMapping(BitWriter& out, const DstPlan& plan, int nChannels)
{
    out.Write(plan.bSameMapping, 1);
    int nCount = 0;
    for (int c = 0; c < (plan.bSameMapping ? 1 : nChannels); c++)
    {
        for (int nTable : plan.segments[plan.segments.size() == 1 ? 0 : size_t(c)].tables)
        {
            // A number may be at most the count of tables named so far, which means a new one. The
            // first takes no bits and so has to be 0.
            out.Write(unsigned(nTable), CountBits(nCount));
            nCount = std::max(nCount, nTable + 1);
        }
    }
}

void WriteTable(BitWriter& out, const DstTable& table, int nCountBits, const int (&predictors)[3][3], auto writePlain)
{
    const int nCount = int(table.values.size());
    out.Write(unsigned(nCount - 1), nCountBits);
    out.Write(table.nMethod >= 0, 1);
    if (table.nMethod >= 0)
        out.Write(unsigned(table.nMethod), 2);
    const int nPlain = table.nMethod >= 0 ? table.nMethod + 1 : nCount;
    // A table shorter than its method's predictor is filled up with 1.
    for (int k = 0; k < nPlain; k++)
        writePlain(k < nCount ? table.values[size_t(k)] : 1);
    if (table.nMethod < 0)
        return;
    out.Write(unsigned(table.nRice), 3);
    for (int k = nPlain; k < nCount; k++)
    {
        // For the values -90, -40, -20, -10 and method 2, the fourth gives 180 + 200 - 540 = -160.
        // (-160 + 4) >> 3 is -20, so -10 is written as -30.
        int nSum = 0;
        for (int i = 0; i < nPlain; i++)
            nSum += predictors[table.nMethod][i] * table.values[size_t(k - 1 - i)];
        out.WriteRice(table.values[size_t(k)] + ((nSum + 4) >> 3), table.nRice);
    }
}

int FindTable(const DstPlan& plan, int nChannel, int nByte)
{
    const DstSegments& segments = plan.segments[plan.segments.size() == 1 ? 0 : size_t(nChannel)];
    size_t s = 0;
    // A byte at exactly the length belongs to the next segment.
    for (; s < segments.lengths.size() && nByte >= segments.lengths[s]; s++)
        nByte -= segments.lengths[s];
    return segments.tables[s];
}

// The newest sample is at the back and meets the first coefficient. The sum wraps to 16 bits.
int Predict(const std::vector<int>& filter, const std::vector<int>& history)
{
    int nSum = 0;
    for (size_t k = 0; k < filter.size(); k++)
        nSum += filter[k] * history[history.size() - 1 - k];
    return int16_t(nSum);
}

std::vector<bool> EncodeSamples(const DstFrameSource& source, const DstPlan& ptablePlan,
                                const std::vector<uint8_t>& samples)
{
    // A zero comes before the samples, with a probability made of the low seven bits of the first
    // coefficient in reverse, plus one. For -90 these are 38, which turns into 50 and gives 51.
    unsigned nFirst = 0;
    for (int i = 0; i < 7; i++)
        nFirst |= unsigned(source.filters[0].values[0] >> i & 1) << (6 - i);
    ArithmeticEncoder encoder;
    encoder.Encode(false, nFirst + 1);

    std::vector<std::vector<int>> histories(size_t(source.nChannels));
    for (std::vector<int>& history : histories)
    {
        // Filters may have up to 128 coefficients, so that many samples must exist before the
        // first one.
        for (int i = 0; i < 128; i++)
            history.push_back(i % 2 ? -1 : 1);
    }
    const int nBits = int(samples.size()) * 8 / source.nChannels;
    for (int i = 0; i < nBits; i++)
    {
        for (int c = 0; c < source.nChannels; c++)
        {
            std::vector<int>& history = histories[size_t(c)];
            const std::vector<int>& ptable = source.ptables[size_t(FindTable(ptablePlan, c, i / 8))].values;
            const int nSum = Predict(source.filters[size_t(FindTable(source.filterPlan, c, i / 8))].values, history);
            // As many samples as the channel's first filter is long can go with even odds, 128 of
            // 256.
            const int nHalf = int(source.filters[size_t(FindTable(source.filterPlan, c, 0))].values.size());
            const bool bHalf = source.halfProbability[size_t(c)] && i < nHalf;
            // A larger sum means a surer prediction. With four entries, a sum of 17 takes entry 2,
            // and one of -90 would take 11 and so gets the last.
            const int nProbability = bHalf ? 128 : ptable[std::min(size_t(std::abs(nSum) / 8), ptable.size() - 1)];
            const bool bBit = samples[size_t(i / 8 * source.nChannels + c)] >> (7 - i % 8) & 1;
            // A one says that the prediction held, a zero that it failed, so the table holds the
            // chances of failure.
            encoder.Encode(bBit != (nSum < 0), unsigned(nProbability));
            history.push_back(bBit ? 1 : -1);
        }
    }
    return encoder.Finish();
}

}   // namespace

void BitWriter::Write(unsigned nValue, int nBits)
{
    while (nBits-- > 0)
        m_bits.push_back(nValue >> nBits & 1);
}

// -30 with parameter 3 is 000 for 30 >> 3, a 1 to end it, 110 for the low bits and 1 for the sign.
// Zero gets no sign.
void BitWriter::WriteRice(int nValue, int nParameter)
{
    const unsigned nMagnitude = unsigned(std::abs(nValue));
    for (unsigned i = 0; i < nMagnitude >> nParameter; i++)
        Write(0, 1);
    Write(1, 1);
    Write(nMagnitude, nParameter);
    if (nValue != 0)
        Write(nValue < 0, 1);
}

std::vector<uint8_t> BitWriter::GetBytes() const
{
    std::vector<uint8_t> bytes((m_bits.size() + 7) / 8);
    for (size_t i = 0; i < m_bits.size(); i++)
        bytes[i / 8] |= uint8_t(m_bits[i] << (7 - i % 8));
    return bytes;
}

std::vector<uint8_t> EncodeDstFrame(const DstFrameSource& source, const std::vector<uint8_t>& samples)
{
    constexpr int FILTER_PREDICTORS[3][3] = {{-8}, {-16, 8}, {-9, -5, 6}};
    constexpr int PTABLE_PREDICTORS[3][3] = {{-8}, {-16, 8}, {-24, 24, -8}};
    const int nChannelBytes = source.nFs44 * 588 / 8;
    // Without a plan of their own the probability tables use the filters' segments and mapping,
    // and two flags say so.
    const bool bOwnPtablePlan = !source.ptablePlan.segments.empty();

    BitWriter out;
    out.Write(1, 1);
    out.Write(!bOwnPtablePlan, 1);
    WriteSegments(out, source.filterPlan, nChannelBytes, 1024 / 8);
    if (bOwnPtablePlan)
        WriteSegments(out, source.ptablePlan, nChannelBytes, 32 / 8);
    out.Write(!bOwnPtablePlan, 1);
    WriteMapping(out, source.filterPlan, source.nChannels);
    if (bOwnPtablePlan)
        WriteMapping(out, source.ptablePlan, source.nChannels);
    for (bool bHalf : source.halfProbability)
        out.Write(bHalf, 1);
    // Coefficients are written as nine bits in two's complement, probabilities from 1 to 128 as
    // seven bits less one.
    for (const DstTable& filter : source.filters)
        WriteTable(out, filter, 7, FILTER_PREDICTORS, [&](int nValue) { out.Write(unsigned(nValue) & 511, 9); });
    for (const DstTable& ptable : source.ptables)
        WriteTable(out, ptable, 6, PTABLE_PREDICTORS, [&](int nValue) { out.Write(unsigned(nValue - 1), 7); });
    for (bool bBit : EncodeSamples(source, bOwnPtablePlan ? source.ptablePlan : source.filterPlan, samples))
        out.Write(bBit, 1);
    return out.GetBytes();
}
