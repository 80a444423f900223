#pragma once

#include <cstdint>

// The callers own and delete all four kinds of objects; each is used by one thread at a time.
class IKxGzipCompressor
{
public:
    virtual ~IKxGzipCompressor() = default;
    // pOutputSize holds the capacity and becomes the number of bytes written.
    virtual bool Compress(const void* pInput, int nInputSize, void* pOutput, int* pOutputSize) = 0;
    virtual int GetMaximumSize(int nInputSize) = 0;   // the capacity that is always enough
};

class IKxGzipDecompressor
{
public:
    virtual ~IKxGzipDecompressor() = default;
    // pOutputSize holds the capacity and becomes the number of bytes written. False when the input is damaged or too
    // long.
    virtual bool Decompress(const void* pInput, int nInputSize, void* pOutput, int* pOutputSize) = 0;
};

class IKxGzipStream
{
public:
    virtual ~IKxGzipStream() = default;
    virtual int Read(void* pBuffer, int nSize) = 0;   // bytes, 0 at the end, below 0 for damaged input
};

class IKxGzipService
{
public:
    virtual ~IKxGzipService() = default;
    virtual IKxGzipCompressor* CreateCompressor(int nLevel, int nFlag) = 0;   // -1: the usual level
    virtual IKxGzipDecompressor* CreateDecompressor() = 0;
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual IKxGzipStream* OpenFile(const wchar_t* pFileName) = 0;              // null when it is no gzip file
    virtual IKxGzipStream* OpenMemory(const void* pData, uint32_t nSize) = 0;   // borrows the bytes; null as above
};
