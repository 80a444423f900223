#pragma once

#include "platform/reader/BasicReader.h"

#include <mutex>
#include <string>

// A file or block device, read and written without a buffer of its own, so that its length is always the live one.
class LocalReader final : public BasicReader
{
public:
    explicit LocalReader(std::string path) : m_path(std::move(path)) {}
    ~LocalReader() override { CloseFile(); }

    bool Create() override;
    bool Open() override;
    void Close() override;
    int Read(void* pData, int nBytes) override;
    int Write(const void* pData, int nBytes) override;
    int64_t GetLength() override;
    int64_t GetPosition() override;
    int64_t Seek(int64_t nOffset, int nOrigin) override;
    bool Truncate() override;
    bool IsOpen() override;
    bool Abort() override;

private:
    bool OpenFile(int nFlags);
    void CloseFile();
    int64_t FindLength() const;

    const std::string m_path;
    Interruption m_interruption;
    std::mutex m_mutex;
    int m_nFile = -1;          // m_mutex
    int64_t m_nPosition = 0;   // m_mutex
};
