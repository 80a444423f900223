/*
 * Lets bytes in memory be used through the reader interface; Open must come before Read, and
 * starts at the first byte again.
 */
#pragma once

#include "platform/reader/BasicReader.h"

#include <atomic>
#include <string>

// Bytes in memory, either its own or borrowed from the caller.
class MemoryReader final : public BasicReader
{
public:
    explicit MemoryReader(std::string owned) : m_owned(std::move(owned)), m_data(m_owned) {}
    // Nothing is copied, so the caller must keep the bytes alive and unchanged as long as the
    // reader.
    explicit MemoryReader(std::string_view borrowed) : m_data(borrowed) {}

    bool Open() override;
    void Close() override { m_bOpen = false; }
    int Read(void* pData, int nBytes) override;
    int64_t GetLength() override { return static_cast<int64_t>(m_data.size()); }
    int64_t GetPosition() override { return m_nPosition; }
    int64_t Seek(int64_t nOffset, int nOrigin) override;
    bool IsOpen() override { return m_bOpen; }

private:
    // Stands before m_data because members are initialized in this order, and the view must be of
    // the finished string.
    const std::string m_owned;
    const std::string_view m_data;
    std::atomic<bool> m_bOpen{false};
    int64_t m_nPosition = 0;
};
