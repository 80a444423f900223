#include "KxCoreLib/formats/CContentDecoder.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxFitsInMemory.h"

#include <algorithm>
#include <climits>
#include <memory>

namespace
{
constexpr int CHUNK = 65536;
}   // namespace

CContentDecoder::CContentDecoder() : m_service(KxTools::CreateGzipDecoder(), m_service.OWNED) {}

bool CContentDecoder::ReadStream(IKxGzipStream* pStream, KxBuffer& out, int64_t nMaximum,
                                 const std::atomic<int>* pCancel)
{
    out = KxBuffer();
    const std::unique_ptr<IKxGzipStream> pOwned(pStream);
    int nRead = pStream ? 1 : -1;
    while (nRead > 0 && out.GetSize() < nMaximum && !(pCancel && *pCancel))
    {
        const int nWanted = int(std::min<int64_t>(CHUNK, nMaximum - out.GetSize()));
        uint8_t* pNext = out.Extend(nWanted, false, out.GetSize() / 2);
        nRead = pNext ? pStream->Read(pNext, nWanted) : -1;
        out.RemoveTail(nWanted - std::max(nRead, 0));
    }
    if (nRead == 0 || (nRead > 0 && out.GetSize() == nMaximum))
        return true;
    out = KxBuffer();
    return false;
}

// Hands the stream on in pieces.
template <class WRITE>
static bool WriteStream(IKxGzipStream& stream, const std::atomic<int>* pCancel, WRITE write)
{
    const KxBuffer chunk(CHUNK, false);
    while (!(pCancel && *pCancel))
    {
        const int nRead = stream.Read(chunk.GetData(), CHUNK);
        if (nRead < 1)
            return nRead == 0;
        if (!write(chunk.GetData(), nRead))
            return false;
    }
    return false;
}

bool CContentDecoder::DecodeToBuffer(KxBuffer& out, const void* pData, uint32_t nBytes, int64_t nMaximum)
{
    return ReadStream(m_service ? m_service->OpenMemory(pData, nBytes) : nullptr, out, nMaximum, nullptr);
}

bool CContentDecoder::DecodeFileToBuffer(const KxString& source, KxBuffer& out, const std::atomic<int>* pCancel)
{
    return ReadStream(m_service ? m_service->OpenFile(source) : nullptr, out, INT64_MAX, pCancel);
}

bool CContentDecoder::DecodeFile(const KxString& source, KxString& target, const std::atomic<int>* pCancel)
{
    if (target.IsEmpty())
        target = source;
    const std::unique_ptr<IKxGzipStream> pStream(m_service ? m_service->OpenFile(source) : nullptr);
    if (!pStream)
        return false;
    KxStagedFile newFile(KxNativePath(KxFilename::FromPath(target).GetLocalPath()).GetBytes());
    const auto Write = [&](const void* pData, int nBytes) { return WriteAll(newFile.GetDescriptor(), pData, nBytes); };
    return newFile.IsValid() && WriteStream(*pStream, pCancel, Write) && newFile.TakeTargetName();
}

bool CContentDecoder::DecodeFileToWriter(const KxString& source, IKxReader& target, const std::atomic<int>* pCancel)
{
    const std::unique_ptr<IKxGzipStream> pStream(m_service ? m_service->OpenFile(source) : nullptr);
    const auto Write = [&](const void* pData, int nBytes) { return target.Write(pData, nBytes) == nBytes; };
    return pStream && WriteStream(*pStream, pCancel, Write);
}

bool CContentDecoder::CompressText(const KxString& text, KxOwnedPtr<uint8_t>& out, uint32_t& nSize)
{
    nSize = 0;
    if (!m_compressor && m_service)
        m_compressor.Own(m_service->CreateCompressor(-1, 1));
    if (!m_compressor || text.GetLength() > INT_MAX / 4)
        return false;
    const KxStringUTF16 units(text);
    int nUnits = 0;
    while (units[nUnits])
        nUnits++;
    const int nInput = nUnits * int(sizeof(uint16_t));
    int nOutput = m_compressor->GetMaximumSize(nInput);
    out.Set(new uint8_t[size_t(nOutput)], out.OWNED | out.ARRAY);
    if (!m_compressor->Compress(units, nInput, out, &nOutput))
        return false;
    nSize = uint32_t(nOutput);
    return true;
}

bool CContentDecoder::DecompressText(KxString& out, uint32_t nCharacters, const void* pData, uint32_t nBytes)
{
    out.Empty();
    if (!m_decompressor && m_service)
        m_decompressor.Own(m_service->CreateDecompressor());
    if (!m_decompressor || nCharacters > INT_MAX / sizeof(uint16_t) || nBytes > INT_MAX)
        return false;
    const auto Decompress = [&]
    {
        const std::unique_ptr<uint16_t[]> pUnits(new uint16_t[nCharacters + 1]());
        int nOutput = int(nCharacters * sizeof(uint16_t));
        if (!m_decompressor->Decompress(pData, int(nBytes), pUnits.get(), &nOutput))
            return false;
        out.SetUTF16(pUnits.get(), int(nCharacters));
        return true;
    };
    return FitsInMemory(Decompress);
}
