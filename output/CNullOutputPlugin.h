#pragma once

#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "interfaces/KxAudioFormat.h"
#include "output/KxAudioOutputBase.h"

// Takes audio at the speed of a real device and drops it. Commands may come from any thread.
class CNullOutputPlugin final : public KxAudioOutputBase
{
public:
    static constexpr int NOTHING_ASKED = -1000;

    CNullOutputPlugin();

    int Open(KxAudioFormat* pPlay, const KxAudioFormat* pStream) override;
    int GetPlayed() override;
    int Write(IKxAudioSource* pSource) override;
    int GetInformation(int nInfo, IKxDllString* pText) override;
    int DoCommand(int nCommand, intptr_t nArgument) override;

private:
    void Flush();
    int SetPaused(bool bPaused);

    KxAudioFormat m_format{};
    std::atomic<bool> m_bPaused{false};
    std::atomic<int64_t> m_nQueued{0};   // frames taken and not yet reported played
    KxTimer m_clock;
    KxBuffer m_buffer;
};
