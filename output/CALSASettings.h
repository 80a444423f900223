#pragma once

#include "KxCoreLib/text/KxString.h"

// What a zone has chosen for the ALSA output. A plain value that knows no window: the output works without a display.
struct CALSASettings
{
    KxString m_device;            // as ALSA names it; empty: not chosen
    int m_nBufferTime = 400000;   // microseconds
    int m_nPeriodTime = 100000;   // microseconds, 0: a quarter of the buffer time
    bool m_bOutputDSD = false;    // prefer native DSD to DSD over PCM
    int m_nOutputFormat = 0;      // 0: the best that the device has, else one of the output's formats
    int m_nZone = 0;

    static CALSASettings Load(int nZone);
    bool Save() const;   // false: not everything was stored
    // Notes the card whose mixer belongs to the device, after Save. Asks the device, and with it a sound server that
    // may take half a minute to answer.
    void SaveMixer() const;
};
