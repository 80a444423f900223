#pragma once

#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxGzipService.h"
#include "interfaces/IKxReader.h"

#include <atomic>

// Decodes gzip content through the tools library; without it every operation answers false. Damaged content is a
// failure, and the target keeps what it held; a writer is left with what came before. One thread uses it at a time; a
// cancel flag may be set by another.
class CContentDecoder
{
public:
    CContentDecoder();

    bool DecodeToBuffer(KxBuffer& out, const void* pData, uint32_t nBytes, int64_t nMaximum = INT64_MAX);
    bool DecodeFile(const KxString& source, KxString& target, const std::atomic<int>* pCancel);   // empty: in place
    bool DecodeFileToBuffer(const KxString& source, KxBuffer& out, const std::atomic<int>* pCancel);
    bool DecodeFileToWriter(const KxString& source, IKxReader& target, const std::atomic<int>* pCancel);
    bool CompressText(const KxString& text, KxOwnedPtr<uint8_t>& out, uint32_t& nSize);
    bool DecompressText(KxString& out, uint32_t nCharacters, const void* pData, uint32_t nBytes);

private:
    static bool ReadStream(IKxGzipStream* pStream, KxBuffer& out, int64_t nMaximum, const std::atomic<int>* pCancel);

    KxOwnedPtr<IKxGzipService> m_service;
    KxOwnedPtr<IKxGzipCompressor> m_compressor;       // made on first use
    KxOwnedPtr<IKxGzipDecompressor> m_decompressor;   // made on first use
};
