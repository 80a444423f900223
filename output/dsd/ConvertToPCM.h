#pragma once

#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "output/dsd/CDSDFile.h"
#include "output/dsd/CIIRFilter.h"
#include "output/dsd/dsd2pcm.h"

// What turns the channels of one DSD stream into PCM. It belongs to one file while in use and to the pool while idle.
class CDSDFile::CConvertToPCMContext
{
public:
    CConvertToPCMContext(unsigned nChannels, unsigned nRate, unsigned nLowPassMode);
    ~CConvertToPCMContext();
    CConvertToPCMContext(const CConvertToPCMContext&) = delete;
    CConvertToPCMContext& operator=(const CConvertToPCMContext&) = delete;

    void Clear();   // as if nothing had been played yet

    const unsigned m_nChannels;
    const unsigned m_nRate;   // of the PCM
    const unsigned m_nLowPassMode;
    KxPointerArray<dsd2pcm_ctx_s> m_converters;   // one for each channel
    KxOwnedPtrArray<CIIRFilter> m_filters;        // one for each channel, null when the mode asks for none
};

// Keeps a few idle contexts, which are costly to make. Any thread may use it.
class CDSDFile::CConvertToPCMContextPool
{
public:
    static CConvertToPCMContextPool& GetInstance();

    CConvertToPCMContextPool() = default;
    ~CConvertToPCMContextPool();
    CConvertToPCMContextPool(const CConvertToPCMContextPool&) = delete;
    CConvertToPCMContextPool& operator=(const CConvertToPCMContextPool&) = delete;

    // The caller gives the context back with Release. It may still hold the end of an earlier stream.
    CConvertToPCMContext* Acquire(unsigned nChannels, unsigned nRate, unsigned nLowPassMode);
    void Release(CConvertToPCMContext* pContext);

private:
    KxCriticalSection m_lock;
    KxPointerArray<CConvertToPCMContext> m_idle;   // m_lock
};
