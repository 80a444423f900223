/*
 * Packs memory into the gzip format with zlib and unpacks it from files or memory. OpenFile and
 * OpenMemory both end in Open, which checks the first two bytes and wraps the FILE in a Stream;
 * Decompressor is a loop over such a stream. What the Create and Open methods return is made with
 * new and belongs to the caller.
 */
#include "platform/tools/Gzip.h"

#include "platform/text/Utf8.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <memory>
#include <zlib.h>

namespace
{

constexpr int GZIP_WINDOW = 15 + 16;   // the largest window, with the header and trailer of a gzip file

struct FileCloser
{
    void operator()(FILE* pFile) const { std::fclose(pFile); }
};
using File = std::unique_ptr<FILE, FileCloser>;

// zlib declares its input pointer without const, though it only reads through it.
Bytef* ToZlib(const void* pData)
{
    return static_cast<Bytef*>(const_cast<void*>(pData));
}

class Compressor final : public IKxGzipCompressor
{
public:
    explicit Compressor(int nLevel) : m_nLevel(std::clamp(nLevel, -1, 9)) {}

    bool Compress(const void* pInput, int nInputSize, void* pOutput, int* pOutputSize) override
    {
        z_stream stream = {};
        if (nInputSize < 0 || *pOutputSize < 0 ||
            deflateInit2(&stream, m_nLevel, Z_DEFLATED, GZIP_WINDOW, 8, Z_DEFAULT_STRATEGY) != Z_OK)
            return false;
        stream.next_in = ToZlib(pInput);
        stream.avail_in = uInt(nInputSize);
        stream.next_out = ToZlib(pOutput);
        stream.avail_out = uInt(*pOutputSize);
        // One call has to do it all: without room for the whole result deflate does not reach
        // Z_STREAM_END, and *pOutputSize stays as it was.
        const bool bDone = deflate(&stream, Z_FINISH) == Z_STREAM_END;
        if (bDone)
            *pOutputSize = static_cast<int>(stream.total_out);
        deflateEnd(&stream);
        return bDone;
    }

    int GetMaximumSize(int nInputSize) override
    {
        // The frame of a gzip file is 12 bytes longer than the one that compressBound counts.
        const uint64_t nSize = compressBound(uLong(std::max(nInputSize, 0))) + 12;
        return static_cast<int>(std::min<uint64_t>(nSize, INT_MAX));
    }

private:
    const int m_nLevel;
};

// Decodes a file that may consist of several members, as gzip itself writes when it appends.
class Stream final : public IKxGzipStream
{
public:
    explicit Stream(File file) : m_file(std::move(file)) { m_nState = inflateInit2(&m_stream, GZIP_WINDOW); }
    ~Stream() override { inflateEnd(&m_stream); }

    // Fills the buffer as far as the data goes. Bytes decoded before an error are still handed
    // out; the next call then returns -1, while 0 means the proper end.
    int Read(void* pBuffer, int nSize) override
    {
        m_stream.next_out = ToZlib(pBuffer);
        m_stream.avail_out = uInt(std::max(nSize, 0));
        while (m_nState == Z_OK && m_stream.avail_out > 0)
            Inflate();
        const int nRead = std::max(nSize, 0) - static_cast<int>(m_stream.avail_out);
        if (nRead > 0 || nSize <= 0)
            return nRead;
        return m_nState == Z_STREAM_END ? 0 : -1;
    }

private:
    // Reads on only when the last block is used up, since inflate may leave input behind.
    bool Fill()
    {
        if (m_stream.avail_in == 0)
        {
            m_stream.next_in = m_input;
            m_stream.avail_in = static_cast<uInt>(std::fread(m_input, 1, sizeof(m_input), m_file.get()));
        }
        return m_stream.avail_in > 0;
    }

    void Inflate()
    {
        if (!Fill())
        {
            m_nState = Z_DATA_ERROR;   // cut off
            return;
        }
        m_nState = inflate(&m_stream, Z_NO_FLUSH);
        // After a member the next byte decides: 0x1F starts another, and inflateReset keeps the
        // input already read; with anything else the stream stays at its end.
        if (m_nState != Z_STREAM_END || !Fill())
            return;
        // Another member, or padding that gzip ignores as well.
        if (m_stream.next_in[0] == 0x1F)
            m_nState = inflateReset(&m_stream);
    }

    File m_file;
    z_stream m_stream = {};
    int m_nState;   // Z_OK while there is more, Z_STREAM_END, or an error
    Bytef m_input[16384];
};

// Takes over pFile, which is closed on refusal too. The two bytes read for the test have to be
// rewound, as inflate expects the header.
IKxGzipStream* Open(FILE* pFile)
{
    File file(pFile);
    if (!file || std::getc(pFile) != 0x1F || std::getc(pFile) != 0x8B)
        return nullptr;
    std::rewind(pFile);
    return new Stream(std::move(file));
}

class Decompressor final : public IKxGzipDecompressor
{
public:
    bool Decompress(const void* pInput, int nInputSize, void* pOutput, int* pOutputSize) override
    {
        if (nInputSize <= 0 || *pOutputSize < 0)
            return false;
        GzipService service;
        const std::unique_ptr<IKxGzipStream> stream(service.OpenMemory(pInput, uint32_t(nInputSize)));
        if (!stream)
            return false;
        int nSize = 0;
        while (nSize < *pOutputSize)
        {
            const int nRead = stream->Read(static_cast<char*>(pOutput) + nSize, *pOutputSize - nSize);
            if (nRead < 0)
                return false;
            if (nRead == 0)
                break;
            nSize += nRead;
        }
        // A full buffer does not prove the end. With room for 10 bytes, data of 10 gives 0 here
        // and data of 11 gives 1, which fails.
        char chMore;
        if (stream->Read(&chMore, 1) != 0)
            return false;
        *pOutputSize = nSize;
        return true;
    }
};

}   // namespace

IKxGzipCompressor* GzipService::CreateCompressor(int nLevel, int)
{
    return new Compressor(nLevel);
}

IKxGzipDecompressor* GzipService::CreateDecompressor()
{
    return new Decompressor;
}

IKxGzipStream* GzipService::OpenFile(const wchar_t* pFileName)
{
    return pFileName ? Open(std::fopen(ToPath(pFileName).c_str(), "rbe")) : nullptr;
}

// fmemopen works on the caller's bytes without copying them, so they have to stay until the stream
// is deleted.
IKxGzipStream* GzipService::OpenMemory(const void* pData, uint32_t nSize)
{
    return pData && nSize > 0 ? Open(fmemopen(const_cast<void*>(pData), nSize, "rb")) : nullptr;
}
