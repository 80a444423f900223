#pragma once

#include <cstdint>

// Lets another library size and fill a caller's byte buffer for the length of one call.
class IKxDllBuffer
{
public:
    virtual void SetSize(int64_t nBytes) = 0;
    virtual uint8_t* GetData() = 0;
    virtual int64_t GetSize() = 0;

protected:
    ~IKxDllBuffer() = default;
};
