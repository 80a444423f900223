/*
 * Supplies the contexts that turn DSD into PCM, with a dsd2pcm state and an optional low-pass
 * filter for each channel. Acquire hands out an idle context with the same channels, rate and mode
 * or makes a new one, and Release keeps it for later or deletes it. A reused context is handed out
 * uncleared, so a new stream needs Clear first.
 */
#include "output/dsd/ConvertToPCM.h"

namespace
{

constexpr int MAX_IDLE = 3;

// Null for the mode that wants none.
CIIRFilter* MakeLowPass(unsigned nRate, unsigned nLowPassMode)
{
    struct CDesign
    {
        CIIRFilter::Type type;
        double frequency;
    };
    static constexpr CDesign DESIGNS[] = {
        {CIIRFilter::LOW_PASS_8, 24000}, {CIIRFilter::LOW_PASS_4, 30000}, {CIIRFilter::LOW_PASS_4, 50000},
        {CIIRFilter::LOW_PASS_8, 30000}, {CIIRFilter::LOW_PASS_8, 50000},
    };
    constexpr unsigned NO_FILTER = 5;
    if (nLowPassMode == NO_FILTER)
        return nullptr;
    // Modes 0 to 4 pick their own design; one above 5, such as 7, falls back to the first.
    const CDesign& design = DESIGNS[nLowPassMode < NO_FILTER ? nLowPassMode : 0];
    CIIRFilter* pFilter = new CIIRFilter;
    pFilter->Design(design.type, true, KxString(), nRate, design.frequency, 0.0, 0.7071067811865476);
    return pFilter;
}

}   // namespace

CDSDFile::CConvertToPCMContext::CConvertToPCMContext(unsigned nChannels, unsigned nRate, unsigned nLowPassMode)
    : m_nChannels(nChannels), m_nRate(nRate), m_nLowPassMode(nLowPassMode)
{
    for (unsigned c = 0; c < nChannels; c++)
    {
        m_converters.Add(dsd2pcm_new());
        // A null is added as well, so that index c means the same channel in both arrays.
        m_filters.Add(MakeLowPass(nRate, nLowPassMode));
    }
}

CDSDFile::CConvertToPCMContext::~CConvertToPCMContext()
{
    // These come from dsd2pcm_new and need its own delete function, while the filters belong to
    // their array.
    for (dsd2pcm_ctx_s* pConverter : m_converters)
        dsd2pcm_delete(pConverter);
}

void CDSDFile::CConvertToPCMContext::Clear()
{
    for (dsd2pcm_ctx_s* pConverter : m_converters)
        dsd2pcm_clear(pConverter);
    for (CIIRFilter* pFilter : m_filters)
    {
        if (pFilter)
            pFilter->Reset();
    }
}

CDSDFile::CConvertToPCMContextPool& CDSDFile::CConvertToPCMContextPool::GetInstance()
{
    static CConvertToPCMContextPool pool;
    return pool;
}

CDSDFile::CConvertToPCMContextPool::~CConvertToPCMContextPool()
{
    for (CConvertToPCMContext* pContext : m_idle)
        delete pContext;
}

CDSDFile::CConvertToPCMContext* CDSDFile::CConvertToPCMContextPool::Acquire(unsigned nChannels, unsigned nRate,
                                                                            unsigned nLowPassMode)
{
    KxCriticalSectionLock lock(&m_lock);
    // Searched from the end, where Release adds, so the latest match is taken. It leaves the list
    // under the lock, which keeps two threads from getting the same context.
    for (int i = m_idle.GetCount() - 1; i >= 0; i--)
    {
        CConvertToPCMContext* pContext = m_idle[i];
        if (pContext->m_nChannels != nChannels || pContext->m_nRate != nRate ||
            pContext->m_nLowPassMode != nLowPassMode)
            continue;
        m_idle.RemoveAt(i);
        return pContext;
    }
    return new CConvertToPCMContext(nChannels, nRate, nLowPassMode);
}

void CDSDFile::CConvertToPCMContextPool::Release(CConvertToPCMContext* pContext)
{
    KxCriticalSectionLock lock(&m_lock);
    // With three idle contexts already there, the one coming back is deleted and the older ones
    // stay.
    if (m_idle.GetCount() < MAX_IDLE)
        m_idle.Add(pContext);
    else
        delete pContext;
}
