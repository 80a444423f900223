/*
 * Declares the factory for gzip compressors, decompressors and read streams; it keeps no state of
 * its own.
 */
#pragma once

#include "interfaces/IKxGzipService.h"

class GzipService final : public IKxGzipService
{
public:
    IKxGzipCompressor* CreateCompressor(int nLevel, int nFlag) override;
    IKxGzipDecompressor* CreateDecompressor() override;
    IKxGzipStream* OpenFile(const wchar_t* pFileName) override;
    IKxGzipStream* OpenMemory(const void* pData, uint32_t nSize) override;
};
