/*
 * Keeps a file's bytes in a vector behind the BasicReader interface, so that tests can read, write
 * and seek without a disk. Reading and writing share one position.
 */
#pragma once

#include "platform/reader/BasicReader.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

// A file in memory.
class MemoryReader final : public BasicReader
{
public:
    explicit MemoryReader(std::vector<uint8_t> data) : m_data(std::move(data)) {}

    bool Open() override { return true; }
    void Close() override { m_bOpen = false; }
    int Read(void* pData, int nBytes) override
    {
        // With 10 bytes, position 8 and 5 wanted, this gives 2. Behind the end or for a negative
        // count it gives 0, and the position stays.
        const int64_t nRead = std::clamp<int64_t>(GetLength() - m_nPosition, 0, std::max(nBytes, 0));
        if (nRead > 0)
            memcpy(pData, m_data.data() + m_nPosition, size_t(nRead));
        m_nPosition += nRead;
        return int(nRead);
    }
    int Write(const void* pData, int nBytes) override
    {
        // Writing behind the end fills the gap with zeros.
        m_data.resize(std::max(m_data.size(), size_t(m_nPosition + nBytes)));
        memcpy(m_data.data() + m_nPosition, pData, size_t(nBytes));
        m_nPosition += nBytes;
        return nBytes;
    }
    int64_t GetLength() override { return int64_t(m_data.size()); }
    int64_t GetPosition() override { return m_nPosition; }
    int64_t Seek(int64_t nOffset, int nOrigin) override
    {
        int64_t nTarget;
        const int64_t nBase = nOrigin == 0 ? 0 : nOrigin == 1 ? m_nPosition : GetLength();
        // A target behind the end is allowed; a negative or overflowing one returns -1 and leaves
        // the position alone.
        if (__builtin_add_overflow(nBase, nOffset, &nTarget) || nTarget < 0)
            return -1;
        return m_nPosition = nTarget;
    }
    bool Truncate() override
    {
        m_data.resize(size_t(m_nPosition));
        return true;
    }
    bool IsOpen() override { return m_bOpen; }

    std::vector<uint8_t> m_data;

private:
    int64_t m_nPosition = 0;
    bool m_bOpen = true;
};
