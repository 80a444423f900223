#pragma once

#include "KxCoreLib/text/KxString.h"

#include <cstdint>

// A named segment of memory that the modules of one process share.
class KxSharedMemory
{
public:
    KxSharedMemory() = default;
    virtual ~KxSharedMemory() { Close(); }
    KxSharedMemory(const KxSharedMemory&) = delete;
    KxSharedMemory& operator=(const KxSharedMemory&) = delete;

    // Maps at least nSize bytes. A segment of that name is only taken over when this user made it, nobody else may
    // write to it, it is large enough and it is not left from an earlier process; otherwise it is replaced.
    bool Open(const wchar_t* pName, int nSize);
    void Close();

    void* GetAddress() const { return m_pAddress; }
    uint32_t GetMappedSize() const { return m_nMappedSize; }
    bool IsCreated() const { return m_nCreator != 0; }

private:
    int Create(const char* pName);

    KxString m_strName;   // begins with '/'; empty when closed
    int m_nDescriptor = -1;
    uint32_t m_nMappedSize = 0;
    int m_nCreator = 0;   // this process's id when this object made the segment: a forked child must leave it alone
    void* m_pAddress = nullptr;
};
