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

    // Maps at least nSize bytes. A segment of that name is only taken over when another module of this process has it
    // open, this user made it, nobody else may write to it and it is large enough; otherwise it is replaced.
    // With pPlace it takes the place of that memory, which must be whole pages and is empty after Close.
    bool Open(const wchar_t* pName, int nSize, void* pPlace = nullptr);
    void Close();
    void RemoveName();   // what is mapped stays

    void* GetAddress() const { return m_pAddress; }
    uint32_t GetMappedSize() const { return m_nMappedSize; }
    bool IsCreated() const { return m_nCreator != 0; }

private:
    int Create(const char* pName);

    KxString m_name;   // begins with '/'; empty when closed
    uint32_t m_nMappedSize = 0;
    int m_nCreator = 0;   // this process's id when this object made the segment: a forked child must leave it alone
    void* m_pAddress = nullptr;
    bool m_bPlaced = false;
};
