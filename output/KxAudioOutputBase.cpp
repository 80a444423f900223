/*
 * Holds the answers that outputs have in common: the last error, zone and flag, plus the sleep
 * timing and the conversion from time to frames.
 */
#include "output/KxAudioOutputBase.h"

#include "KxCoreLib/system/CProcessInfo.h"
#include "interfaces/IKxDllString.h"
#include "interfaces/KxAudioFormat.h"

#include <algorithm>
#include <cmath>

void KxAudioOutputBase::SetText(IKxDllString* pText, const wchar_t* pValue)
{
    // A caller may pass null to learn just from the result whether there is a text.
    if (pText)
        pText->SetText(pValue, -1);
}

int KxAudioOutputBase::GetIdentity(IKxDllString* pText)
{
    static constexpr GUID IDENTITY{0x8A1D3E52, 0x6C0F, 0x4B7E, {0x9D, 0x24, 0x51, 0xF3, 0x0A, 0xC8, 0x67, 0xB9}};
    if (!CProcessInfo::GetInstance()->IsProcess(L"Velmora Media Player"))
        return -1;
    KxString identity;
    identity.SetGUID(&IDENTITY);
    SetText(pText, identity);
    return 0;
}

int KxAudioOutputBase::GetInformation(int nInfo, IKxDllString* pText)
{
    if (nInfo != KX_AUDIO_OUTPUT_INFO_LAST_ERROR || m_lastError.IsEmpty())
        return -1;
    SetText(pText, m_lastError);
    return 0;
}

int KxAudioOutputBase::SetInformation(int nInfo, const wchar_t* pText)
{
    // A null text counts as 0, which sets zone 0 or clears the flag.
    const int nValue = pText ? KxString::TextToInt(pText) : 0;
    switch (nInfo)
    {
    case KX_AUDIO_OUTPUT_INFO_ZONE:
        m_nZone = nValue;
        return 0;
    case KX_AUDIO_OUTPUT_INFO_FLAG:
        m_bFlag = nValue != 0;
        return 0;
    default:
        return -1;
    }
}

void KxAudioOutputBase::SetSleepTimingFromBufferDuration(double fMilliseconds)
{
    // A buffer of 100 ms gives 95 * 0.25 = 23.75, so 24 ms. Clamping before the cast keeps a tiny
    // buffer from turning negative and wrapping; from 405 ms on it stays at 100.
    m_nSleepTiming = uint32_t(std::clamp(std::round((fMilliseconds - 5) * 0.25), 1.0, 100.0));
}

int64_t GetElapsedFrames(const KxAudioFormat& format, int64_t nNanoseconds)
{
    const double fMilliseconds = double(std::max<int64_t>(0, nNanoseconds)) / 1e6;
    return format.BytesToFrames(int64_t(fMilliseconds * format.m_nAverageBytesPerSecond / 1000 + 0.5));
}
