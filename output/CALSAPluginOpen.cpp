/*
 * Opens and closes the ALSA device and negotiates how it plays. Open checks the format and hands
 * over to OpenALSA, which opens the PCM, settles the hardware parameters, then the software
 * parameters, and prepares the device. The steps share m_pPcm and m_afOutput; the latter is
 * changed to what the device takes and goes back to the caller at the end. When the device refuses
 * the buffer and period times, CBufferTimes proposes others and the hardware negotiation starts
 * afresh. A step that fails returns false, and Open does the closing.
 */
#include "output/CALSAPlugin.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/KxOutputPlugin.h"

#include <algorithm>
#include <span>

// What the steps of the negotiation work on. The PCM and its parameters belong to the caller.
struct CALSAPlugin::CHardwareSetup
{
    snd_pcm_t* pPcm;
    snd_pcm_hw_params_t* pParameters;
    KxLogScope& log;
};

namespace
{

constexpr size_t AUTOMATIC_FORMATS = 4;   // after "auto", in the order in which they are tried
// Microseconds. With less the music breaks off on many machines; with more a pause is heard late.
constexpr unsigned LEAST_BUFFER_TIME = 20'000;
constexpr unsigned MOST_CHOSEN_BUFFER_TIME = 500'000;   // by a device; ALSA's "pulse" would take 20 seconds

// Always returns false, so that a step can log its reason and leave in one statement.
template <class... ARGS>
bool Fail(KxLogScope& log, const char* pFormat, const ARGS&... args)
{
    log.LogFormatA(pFormat, args...);
    return false;
}

// A name with a fixed conversion of its own opens as it is; every other device plays what it gets, or refuses.
int GetOpenMode(const KxString& name)
{
    if (name.StartsWith(L"plughw:", true) || name.StartsWith(L"dmix:", true))
        return 0;
    // Without these flags ALSA's plug layer could convert rate, channels or format unnoticed, and
    // the tests made during the negotiation would say little about the device. Resampling would
    // also destroy the markers of a DoP stream.
    return SND_PCM_NO_AUTO_RESAMPLE | SND_PCM_NO_AUTO_CHANNELS | SND_PCM_NO_AUTO_FORMAT;
}

// The mode is derived from the name returned here, not from the one in the settings.
KxString GetNameToOpen(const KxString& device)
{
    return device.IsEmpty() || device == L"hw:0,0" ? KxString(L"default") : device;
}

int OpenPcm(snd_pcm_t*& pPcm, const KxString& name, int nMode)
{
    KxOwnedPtr<char> pName;
    name.ToNarrow(pName, 0);
    return snd_pcm_open(&pPcm, pName, SND_PCM_STREAM_PLAYBACK, nMode);
}

// Gives the values for which the test returns 0, such as "44100, 48000", and an empty text if
// there are none.
template <class Test>
KxString ListSupported(std::span<const unsigned> values, Test test)
{
    KxString list;
    for (unsigned nValue : values)
        if (test(nValue) == 0)
            list.AppendFormat(list.IsEmpty() ? L"%d" : L", %d", nValue);
    return list;
}

// Looks for the buffer and period times that a device takes, near those of the settings. Lasts while one device is
// opened. All times are microseconds.
class CBufferTimes
{
public:
    // A buffer time of 5000 is raised to 20000, while 0 or less becomes 0 and leaves the choice to
    // the device. A negative period time is cut to 0 before the conversion, which would otherwise
    // turn it into a huge unsigned number.
    CBufferTimes(const CALSASettings& settings, snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, KxLogScope& log)
        : m_pPcm(pPcm),
          m_pParameters(pParameters),
          m_log(log),
          m_nBuffer(settings.m_nBufferTime > 0 ? std::max(LEAST_BUFFER_TIME, unsigned(settings.m_nBufferTime)) : 0),
          m_nPeriod(unsigned(std::max(0, settings.m_nPeriodTime)))
    {
    }

    // Needs parameters in which format, rate and channels are already fixed, and is called once
    // for each try. Normally the buffer goes first, because a period that was not set is derived
    // from it: 500000 gives 125000. That period stays in m_nPeriod, so later tries start from it.
    void Set()
    {
        LimitToDevice();
        if (m_bPeriodFirst)
        {
            SetPeriod();
            SetBuffer();
            return;
        }
        SetBuffer();
        if (m_nPeriod == 0 && m_nBuffer > 9999)
        {
            m_nPeriod = m_nBuffer / 4;
            m_log.LogFormatA("default period_time = buffer_time/4 = %u/4 = %u", m_nBuffer, m_nPeriod);
        }
        SetPeriod();
    }

    // After the device refused them. False: there are no others to try.
    bool TryOthers(int nError)
    {
        // Keeps the order and only shortens the period, for instance from 125000 to 62500. This
        // may happen several times; the caller's count of tries ends it.
        if (nError == -EPIPE && m_nPeriod != 0)
        {
            m_nPeriod /= 2;
            return true;
        }
        if (m_bPeriodFirst)
            return false;
        // The device may have no period that divides the buffer. Set first, the period must not make it longer.
        m_bPeriodFirst = true;
        // Leaves room for at least two periods: with a buffer of 100000, a period of 80000 becomes
        // 50000.
        if (m_nBuffer != 0)
            m_nPeriod = std::min(m_nPeriod, m_nBuffer / 2);
        return true;
    }

private:
    void LimitToDevice()
    {
        unsigned nMinTime = 0, nMaxTime = 0;
        snd_pcm_uframes_t nMinSize = 0, nMaxSize = 0;
        snd_pcm_hw_params_get_buffer_size_min(m_pParameters, &nMinSize);
        snd_pcm_hw_params_get_buffer_size_max(m_pParameters, &nMaxSize);
        snd_pcm_hw_params_get_buffer_time_min(m_pParameters, &nMinTime, nullptr);
        snd_pcm_hw_params_get_buffer_time_max(m_pParameters, &nMaxTime, nullptr);
        m_log.LogFormatA("buffer range: size=%u..%u time=%u..%u", nMinSize, nMaxSize, nMinTime, nMaxTime);
        // The range was read after format, rate and channels were fixed, so it holds for this very
        // stream. A wish of 20000 on a device that begins at 40000 becomes 40000.
        if (m_nBuffer != 0)
            m_nBuffer = std::max(nMinTime, std::min(m_nBuffer, nMaxTime));

        snd_pcm_hw_params_get_period_size_min(m_pParameters, &nMinSize, nullptr);
        snd_pcm_hw_params_get_period_size_max(m_pParameters, &nMaxSize, nullptr);
        snd_pcm_hw_params_get_period_time_min(m_pParameters, &nMinTime, nullptr);
        snd_pcm_hw_params_get_period_time_max(m_pParameters, &nMaxTime, nullptr);
        m_log.LogFormatA("period range: size=%u..%u time=%u..%u", nMinSize, nMaxSize, nMinTime, nMaxTime);
        m_log.LogFormatA("Buffer Time to use: %u", m_nBuffer);
        // The limited period is only logged. m_nPeriod keeps the wish, and SetPeriod has ALSA look
        // for the nearest time.
        m_log.LogFormatA("Period Time to use: %u", std::max(nMinTime, std::min(m_nPeriod, nMaxTime)));
    }

    void SetBuffer()
    {
        if (m_nBuffer != 0)
        {
            m_log.LogFormatA("Setting Buffer Time: %u", m_nBuffer);
            // ALSA writes the time it settled on back into m_nBuffer, so a derived period is a
            // quarter of the real buffer and not of the wish.
            const int nError = snd_pcm_hw_params_set_buffer_time_near(m_pPcm, m_pParameters, &m_nBuffer, nullptr);
            if (nError < 0)
                m_log.LogFormatA("snd_pcm_hw_params_set_buffer_time_near() failed: %s", snd_strerror(nError));
            return;
        }
        // Refused where the device has only more, or only less.
        unsigned nLeast = LEAST_BUFFER_TIME, nMost = MOST_CHOSEN_BUFFER_TIME;
        snd_pcm_hw_params_set_buffer_time_min(m_pPcm, m_pParameters, &nLeast, nullptr);
        snd_pcm_hw_params_set_buffer_time_max(m_pPcm, m_pParameters, &nMost, nullptr);
        // ALSA tells a time only when the range has shrunk to a single value. Otherwise m_nBuffer
        // becomes 0, no period is derived from it, and the final choice is left to
        // snd_pcm_hw_params.
        if (snd_pcm_hw_params_get_buffer_time(m_pParameters, &m_nBuffer, nullptr) < 0)
            m_nBuffer = 0;
    }

    void SetPeriod()
    {
        if (m_nPeriod == 0)
            return;
        m_log.LogFormatA("Setting Period Time: %u", m_nPeriod);
        // ALSA overwrites its argument with the time it found. The copy keeps m_nPeriod as it was,
        // so that TryOthers halves the wish and not a rounded value.
        unsigned nNear = m_nPeriod;
        const int nError = snd_pcm_hw_params_set_period_time_near(m_pPcm, m_pParameters, &nNear, nullptr);
        if (nError < 0)
            m_log.LogFormatA("snd_pcm_hw_params_set_period_time_near(%d) failed: %s", m_nPeriod, snd_strerror(nError));
    }

    snd_pcm_t* const m_pPcm;
    snd_pcm_hw_params_t* const m_pParameters;
    KxLogScope& m_log;
    unsigned m_nBuffer;   // 0: the device chooses
    unsigned m_nPeriod;   // 0: a quarter of the buffer
    bool m_bPeriodFirst = false;
};

}   // namespace

int CALSAPlugin::Open(KxAudioFormat* pPlay, const KxAudioFormat* pStream)
{
    KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::Open", true);
    // Closing still writes out what is left of the previous stream, so it comes before m_DoP and
    // m_afOutput take on the new one. It also happens when the arguments turn out to be null.
    CloseDevice();
    m_DoP.Reset();
    if (!pPlay || !pStream)
        return -1;
    m_afOutput = *pPlay;
    m_nContainerFormat = m_afOutput.GetContainerFormat();

    if (m_afOutput.IsNativeDSD() && m_afOutput.m_nBitsPerSample != 8)
    {
        log.LogA("Unsupported DSD input format");
        return -1;
    }
    // The limit is 65535 / 8 = 8191 channels, with which a frame of 8-byte samples still fits into
    // the 16-bit count.
    const bool bTooWide = m_afOutput.m_nChannels > MAX_CHANNELS;
    // Detect must stay ahead of the S/PDIF, PCM and float tests. If one of those succeeded first,
    // Detect would be skipped, and SetOutputFormat relies on m_DoP knowing whether the stream is
    // DoP.
    if (bTooWide || (!m_afOutput.IsNativeDSD() && !m_DoP.Detect(m_afOutput) && !m_afOutput.IsSPDIF() &&
                     !m_afOutput.IsPCM() && !m_afOutput.IsFloat()))
    {
        log.LogA("Unsupported input format");
        return -1;
    }

    const bool bOpened = OpenALSA();
    if (!bOpened)
    {
        CloseDevice();
        // Forgets a device that was chosen but not stored, so that the next Open goes back to the
        // stored one instead of failing on the same choice again.
        SetChoice({});
    }
    // Reached after a failure too: the caller then gets the record as far as the negotiation
    // changed it. The early returns above leave the caller's record alone.
    m_DoP.PrepareFormat(m_afOutput);
    m_nContainerFormat = m_afOutput.GetContainerFormat();
    *pPlay = m_afOutput;
    return bOpened ? 0 : -1;
}

// Called before each opening, after a failed one and by the destructor, so it must also work when
// no device is open. The order matters: the remaining sound is written and its period completed
// before the drain, which waits until everything has been played. Closing without the drain would
// cut off the end. The counters and m_bNativeDSD are reset last, because the writing may still
// need them.
void CALSAPlugin::CloseDevice()
{
    if (m_pPcm)
    {
        WriteSoundData(m_next.GetFrames());
        FinishPeriod();
        snd_pcm_drain(m_pPcm);
        snd_pcm_close(m_pPcm);
        m_pPcm = nullptr;
    }
    m_pStatus.reset();
    m_bNativeDSD = false;
    m_nDeviceError = 0;
    m_nFramesPending = 0;
    m_nFramesSinceStart = 0;
    m_next.Reset(1);
}

bool CALSAPlugin::OpenALSA()
{
    KxLogScope log(LOG_CATEGORY, L"CALSAPlugin::OpenALSA", true);
    const CALSASettings settings = LoadSettings();
    if (!OpenDevice(settings.m_device, log))
        return false;

    snd_pcm_status_t* pStatus = nullptr;
    if (const int nError = snd_pcm_status_malloc(&pStatus); nError < 0)
        return Fail(log, "Failed to allocate status structure %s", snd_strerror(nError));
    // From here on the member owns the structure, and CloseDevice frees it when a later step
    // fails.
    m_pStatus.reset(pStatus);

    if (!SetHardwareParameters(settings, log) || !SetSoftwareParameters(log))
        return false;
    if (const int nError = snd_pcm_prepare(m_pPcm); nError < 0)
        return Fail(log, "Failed to prepare (%d)", nError);
    m_channels.Find(m_pPcm, m_afOutput);
    // The size of a device frame is known only after the hardware setup, which fixes m_afOutput
    // and m_bNativeDSD. Stereo with 16 bits gives 4 bytes; native DSD in stereo gives four record
    // frames of 2 bytes, so 8.
    m_next.Reset(GetBytes(1));

    // The host's sleep follows the period and not the whole buffer: 125000 microseconds give 125.
    const int nPeriodMilliseconds = int(m_nPeriodTime / 1000);
    SetSleepTimingFromBufferDuration(nPeriodMilliseconds);
    log.LogFormatA("Setting SleepTimingFromBufferDuration to  %d", nPeriodMilliseconds);
    return true;
}

// True only if the device could be opened and ALSA then turned the format down. The automatic
// choice, an index outside the table, a device that does not open and a failed query all give
// false. Nothing is configured, and the PCM is closed again on return.
bool CALSAPlugin::IsFormatRefused(const CALSASettings& settings)
{
    if (settings.m_nOutputFormat < 1 || settings.m_nOutputFormat >= int(std::size(KX_ALSA_FORMATS)))
        return false;
    const KxString name = GetNameToOpen(settings.m_device);
    snd_pcm_t* pOpened = nullptr;
    // Without SND_PCM_NONBLOCK the opening could wait until another program gives the device up.
    if (OpenPcm(pOpened, name, GetOpenMode(name) | SND_PCM_NONBLOCK) < 0)
        return false;
    const Owned<snd_pcm_t> pPcm(pOpened, [](snd_pcm_t* p) { snd_pcm_close(p); });
    snd_pcm_hw_params_t* pParameters;
    snd_pcm_hw_params_alloca(&pParameters);
    const snd_pcm_format_t nFormat = snd_pcm_format_value(KX_ALSA_FORMATS[settings.m_nOutputFormat].m_pName);
    return snd_pcm_hw_params_any(pOpened, pParameters) >= 0 &&
           snd_pcm_hw_params_test_format(pOpened, pParameters, nFormat) < 0;
}

bool CALSAPlugin::OpenDevice(const KxString& device, KxLogScope& log)
{
    const KxString name = GetNameToOpen(device);
    const int nMode = GetOpenMode(name);

    if (m_afOutput.IsSPDIF())
    {
        // The channel status tells the receiver that this is no PCM.
        const KxString digital = name + L",AES0=0x6,AES1=0x82,AES2=0x0,AES3=0x2";
        // The arguments are appended to the device's name. Where the name does not take them the
        // opening fails, and the plain name is tried below, without the channel status.
        const int nError = OpenPcm(m_pPcm, digital, nMode);
        if (nError >= 0)
        {
            log.LogFormatA("Opened audio device %s in digital mode", digital);
            return true;
        }
        log.LogFormatA("Opening audio device %s in digital mode failed, Error %s. will try in normal mode", digital,
                       snd_strerror(nError));
    }

    if (const int nError = OpenPcm(m_pPcm, name, nMode); nError < 0)
        return Fail(log, "Opening audio device %s failed, Error = %s", name, snd_strerror(nError));
    log.LogFormatA("Opened audio device %s", name);
    return true;
}

static bool StartSetup(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, KxLogScope& log)
{
    // Fills the parameters with everything the device can do and so removes the limits that an
    // earlier try has left in them.
    if (const int nError = snd_pcm_hw_params_any(pPcm, pParameters); nError < 0)
        return Fail(log, "Failed to initialize hardware parameters: %s", snd_strerror(nError));
    if (const int nError = snd_pcm_hw_params_set_access(pPcm, pParameters, SND_PCM_ACCESS_RW_INTERLEAVED); nError < 0)
        return Fail(log, "Failed to set interleaved access: %s", snd_strerror(nError));
    return true;
}

static bool SetRate(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, unsigned nRate, KxLogScope& log)
{
    static constexpr unsigned RATES[] = {8000,  11025,  16000,  22050,  32000,  44100,  48000, 88200,
                                         96000, 176400, 192000, 352800, 384000, 705600, 768000};
    // The direction 0 asks for exactly this rate, so a neighbouring one counts as a refusal. The
    // first use of the test only adds a line to the log; snd_pcm_hw_params_set_rate decides.
    const auto test = [=](unsigned nValue) { return snd_pcm_hw_params_test_rate(pPcm, pParameters, nValue, 0); };
    if (const int nError = test(nRate); nError < 0)
        log.LogFormatA("Failed to get desired sample rate (%d): %s", nRate, snd_strerror(nError));
    if (const int nError = snd_pcm_hw_params_set_rate(pPcm, pParameters, nRate, 0); nError < 0)
        return Fail(log, "Failed to set desired sample rate (%d), %s. Supported = %s", nRate, snd_strerror(nError),
                    ListSupported(RATES, test));
    log.LogFormatA("Set sample rate %d", nRate);
    return true;
}

static bool SetChannels(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, unsigned nChannels, KxLogScope& log)
{
    // Serves only the log after a failure. A count that is missing here, such as 5, can still be
    // set.
    static constexpr unsigned CHANNELS[] = {1, 2, 3, 4, 6, 7, 8, 10, 12, 14, 16, 18, 20, 22, 24, 32};
    const auto test = [=](unsigned nValue) { return snd_pcm_hw_params_test_channels(pPcm, pParameters, nValue); };
    if (const int nError = test(nChannels); nError < 0)
        log.LogFormatA("Failed to get desired number of channels (%d): %s", nChannels, snd_strerror(nError));
    if (const int nError = snd_pcm_hw_params_set_channels(pPcm, pParameters, nChannels); nError < 0)
        return Fail(log, "Failed to set desired number of channels (%d), %s. Supported = %s", nChannels,
                    snd_strerror(nError), ListSupported(CHANNELS, test));
    log.LogFormatA("Set desired number of channels to (%d)", nChannels);
    return true;
}

bool CALSAPlugin::SetHardwareParameters(const CALSASettings& settings, KxLogScope& log)
{
    snd_pcm_hw_params_t* pAllocated = nullptr;
    if (snd_pcm_hw_params_malloc(&pAllocated) < 0)
        return Fail(log, "Failed to allocate hardware parameters");
    const Owned<snd_pcm_hw_params_t> pParameters(pAllocated, snd_pcm_hw_params_free);
    const CHardwareSetup setup{m_pPcm, pAllocated, log};

    CBufferTimes times(settings, m_pPcm, pAllocated, log);
    // Makes at most five tries. Each starts from the full range of the device, because the
    // parameters of a refused try are already narrowed to the times that did not work.
    for (int nTriesLeft = 5;; --nTriesLeft)
    {
        // SetSampleFormat has to come before SetRate, since it sets m_bNativeDSD. A device frame
        // of native DSD holds four record frames, so a rate of 352800 is asked for as 88200. The
        // times come last because their ranges depend on all of these.
        if (!StartSetup(m_pPcm, pAllocated, log) || !SetSampleFormat(setup, settings) ||
            !SetRate(m_pPcm, pAllocated, m_bNativeDSD ? m_afOutput.m_nRate / 4 : m_afOutput.m_nRate, log) ||
            !SetChannels(m_pPcm, pAllocated, m_afOutput.m_nChannels, log))
            return false;
        times.Set();
        const int nError = snd_pcm_hw_params(m_pPcm, pAllocated);
        if (nError >= 0)
            break;
        log.LogFormatA("Failed to set hardware parameters: %s, Retry Count = %d", snd_strerror(nError), nTriesLeft);
        // The count is tested first, so that no new times are worked out after the fifth refusal.
        if (nTriesLeft == 1 || !times.TryOthers(nError))
            return false;
    }

    // The parameters now describe the one configuration that ALSA installed, so what is read here
    // are the real sizes and not the wishes.
    snd_pcm_hw_params_get_period_time(pAllocated, &m_nPeriodTime, nullptr);
    if (const int nError = snd_pcm_hw_params_get_buffer_size(pAllocated, &m_nBufferSize); nError < 0)
        return Fail(log, "Unable to get buffer size for playback: %s", snd_strerror(nError));
    log.LogFormatA("Buffer size is %d uFrames", m_nBufferSize);
    if (const int nError = snd_pcm_hw_params_get_period_size(pAllocated, &m_nPeriodSize, nullptr); nError < 0)
        return Fail(log, "Unable to get period size for playback: %s", snd_strerror(nError));
    log.LogFormatA("Period size is %d uFrames", m_nPeriodSize);

    // These answers go only to the log; nothing in the setup depends on them.
    if (snd_pcm_hw_params_can_pause(pAllocated) <= 0)
        log.LogA("Hardware cannot pause");
    else if (snd_pcm_hw_params_can_resume(pAllocated) <= 0)
        log.LogA("Hardware cannot resume");
    else
        log.LogA("Hardware supports pause and resume");
    return true;
}

bool CALSAPlugin::SetSampleFormat(const CHardwareSetup& setup, const CALSASettings& settings)
{
    if (m_afOutput.IsNativeDSD())
    {
        setup.log.LogA("m_afOutput claims the file to play is DSD");
        return SetNativeDSD(setup, settings.m_bOutputDSD);
    }
    setup.log.LogA("m_afOutput claims the file to play is NOT DSD");
    return SetOutputFormat(setup, settings.m_nOutputFormat);
}

bool CALSAPlugin::SetNativeDSD(const CHardwareSetup& setup, bool bOutputDSD)
{
    // Native DSD is not converted into another form here: with the setting off, the opening fails.
    if (!bOutputDSD)
    {
        setup.log.LogA("We are going to try to DoP DSD");
        return Fail(setup.log, "Trying to play a DSD file without DSD bitstreaming OR DoP format support!");
    }
    setup.log.LogA("We are going to try to output NATIVE DSD");
    constexpr snd_pcm_format_t DSD = SND_PCM_FORMAT_DSD_U32_BE;
    if (const int nError = snd_pcm_hw_params_test_format(setup.pPcm, setup.pParameters, DSD); nError < 0)
        return Fail(setup.log, "Failed to set DSD bitstreaming: %s", snd_strerror(nError));
    if (const int nError = snd_pcm_hw_params_set_format(setup.pPcm, setup.pParameters, DSD); nError < 0)
        return Fail(setup.log, "Failed to set DSD bitstreaming even though ALSA said it was available: %s",
                    snd_strerror(nError));
    setup.log.LogA("Using device with DSD Bitstreaming");
    // A record frame is one byte per channel. With two channels that is 2 bytes, and four such
    // frames fill the two 32-bit samples of a device frame.
    m_afOutput.m_nBlockAlign = m_afOutput.m_nChannels;
    m_bNativeDSD = true;
    return true;
}

bool CALSAPlugin::SetOutputFormat(const CHardwareSetup& setup, int nIndex)
{
    setup.log.LogA("Try to open various PCM output formats");
    // Index 0 or one outside the table tries entries 1 to 4, and the first that the device takes
    // wins. Any other index, such as 3, tries that entry alone, without falling back to another.
    const bool bAutomatic = nIndex < 1 || nIndex >= int(std::size(KX_ALSA_FORMATS));
    const std::span<const KxAlsaFormat> candidates =
        std::span(KX_ALSA_FORMATS).subspan(bAutomatic ? 1 : size_t(nIndex), bAutomatic ? AUTOMATIC_FORMATS : 1);

    int nError = 0;
    for (const KxAlsaFormat& format : candidates)
    {
        const snd_pcm_format_t nFormat = snd_pcm_format_value(format.m_pName);
        // 16 bits have no room for a marker and two DSD bytes.
        const bool bTooSmall = m_DoP.IsActive() && format.m_nContainerFormat == KX_CONTAINER_S16;
        // The error for a container that is too small keeps nError meaningful for the final
        // message, even if no format was tested on the device.
        nError = bTooSmall ? -EINVAL : snd_pcm_hw_params_test_format(setup.pPcm, setup.pParameters, nFormat);
        if (nError < 0)
            continue;
        nError = snd_pcm_hw_params_set_format(setup.pPcm, setup.pParameters, nFormat);
        if (nError < 0)
            return Fail(setup.log, "Failed to set bitdepth %s even though ALSA said it was available: %s",
                        format.m_pName, snd_strerror(nError));
        AdoptContainer(format.m_nContainerFormat);
        setup.log.LogFormatA(nFormat == SND_PCM_FORMAT_S32_LE ? "Using device at bitdepth %s"
                                                              : "Opened device at bitdepth %s",
                             format.m_pName);
        return true;
    }
    if (bAutomatic)
        return Fail(setup.log, "Failed to set a supported bitdepth: %s", snd_strerror(nError));
    return Fail(setup.log, "Failed to set bitdepth %s: %s", candidates[0].m_pName, snd_strerror(nError));
}

// The stream keeps its kind in the device's container, a DoP stream too. All sizes follow from the container, whatever
// the host's record said.
void CALSAPlugin::AdoptContainer(uint32_t nContainerFormat)
{
    // PCM and float streams drop their subformat because the container may change the kind of
    // sample, as when a float stream goes to a 16-bit device. Others, such as S/PDIF, keep it. It
    // is read before Set rewrites the record.
    const GUID guidSubFormat =
        m_afOutput.IsPCM() || m_afOutput.IsFloat() ? KX_SUBFORMAT_NONE : m_afOutput.GetSubFormat();
    m_afOutput.Set(nContainerFormat, m_afOutput.m_nRate, m_afOutput.m_nChannels, m_afOutput.m_nChannelMask,
                   m_afOutput.m_nFormatTag == KX_FORMAT_EXTENSIBLE, guidSubFormat, false);
}

bool CALSAPlugin::SetSoftwareParameters(KxLogScope& log)
{
    snd_pcm_sw_params_t* pAllocated = nullptr;
    if (snd_pcm_sw_params_malloc(&pAllocated) < 0)
        return Fail(log, "Failed to allocate software parameters");
    const Owned<snd_pcm_sw_params_t> pParameters(pAllocated, snd_pcm_sw_params_free);

    // The device starts when as many whole periods are written as fit.
    const snd_pcm_uframes_t nThreshold = m_nPeriodSize == 0 ? 0 : m_nBufferSize / m_nPeriodSize * m_nPeriodSize;
    // Loads the values in force, so that whatever is not set below keeps its present value.
    if (const int nError = snd_pcm_sw_params_current(m_pPcm, pAllocated); nError < 0)
        return Fail(log, "Unable to determine current software params for playback: %s", snd_strerror(nError));
    // With a buffer of 22050 frames and a period of 5000, four periods fit and the start comes at
    // 20000. Since it never exceeds the buffer, a full buffer always reaches it.
    if (const int nError = snd_pcm_sw_params_set_start_threshold(m_pPcm, pAllocated, nThreshold); nError < 0)
        return Fail(log, "Unable to set start threshold mode for playback: %s", snd_strerror(nError));
    if (const int nError = snd_pcm_sw_params_set_avail_min(m_pPcm, pAllocated, m_nPeriodSize); nError < 0)
        return Fail(log, "Unable to set available min for playback: %s", snd_strerror(nError));
    // A device plays on to the end of a period, and through a stall of the host, whatever its buffer still holds. With
    // these two the driver clears what was played.
    snd_pcm_uframes_t nBoundary = 0;
    // A failure here is only logged, since the device can play without it. The boundary depends on
    // the buffer size, so the hardware parameters must be installed before.
    if (snd_pcm_sw_params_get_boundary(pAllocated, &nBoundary) < 0 ||
        snd_pcm_sw_params_set_silence_threshold(m_pPcm, pAllocated, 0) < 0 ||
        snd_pcm_sw_params_set_silence_size(m_pPcm, pAllocated, nBoundary) < 0)
        log.LogA("The device cannot clear what was played");
    // Until this call the values exist only in the structure; here the device takes them all at
    // once.
    if (const int nError = snd_pcm_sw_params(m_pPcm, pAllocated); nError < 0)
        return Fail(log, "Unable to set software params for playback: %s", snd_strerror(nError));
    return true;
}
