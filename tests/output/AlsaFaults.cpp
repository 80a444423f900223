// Stands between the output and libasound: the program's own functions go before those of the library.

#include "tests/output/AlsaFixture.h"

#include <alsa/pcm_external.h>
#include <dlfcn.h>

AlsaFaults g_alsaFaults;

namespace
{

// Hands out queued answers from the front. With {5, 1} queued and a default of 1000, three calls
// give 5, 1 and 1000. Both arguments must agree on T, which is why snd_pcm_writei casts its frame
// count.
template <class T>
T Take(std::deque<T>& results, T nDefault)
{
    if (results.empty())
        return nDefault;
    const T nResult = results.front();
    results.pop_front();
    return nResult;
}

// Calls the library's function of this name unless the test refuses it. The unnamed pointer serves
// for its type alone: it gives the signature to which the looked-up address is cast. The name
// comes without its prefix, so "hw_params" is looked up as "snd_pcm_hw_params".
template <class... ARGS>
int Forward(int (*)(ARGS...), const std::string& name, ARGS... args)
{
    if (g_alsaFaults.refused == name)
        return -EINVAL;
    // RTLD_NEXT searches behind the object that holds this code. An ordinary lookup could find the
    // function here again, which would then call itself without end.
    return reinterpret_cast<int (*)(ARGS...)>(dlsym(RTLD_NEXT, ("snd_pcm_" + name).c_str()))(args...);
}

// A device with periods of a power of two, which plays at once whatever it gets.
int OpenPowersOfTwo(snd_pcm_t** ppPcm, int nMode)
{
    // Static, since the device goes on using both structures after this function has returned.
    // Opening it again overwrites them, so one such device may be open at a time.
    static snd_pcm_ioplug_callback_t callbacks{};
    callbacks.start = callbacks.stop = [](snd_pcm_ioplug_t*) { return 0; };
    // The position in the buffer up to which the device has played equals the write position.
    // After 5000 frames, with a buffer of 4096, it is 904, so nothing is left waiting.
    callbacks.pointer = [](snd_pcm_ioplug_t* pDevice)
    { return snd_pcm_sframes_t(pDevice->appl_ptr % pDevice->buffer_size); };
    static snd_pcm_ioplug_t device;
    device = {};
    device.version = SND_PCM_IOPLUG_VERSION;
    device.name = "powers";
    device.poll_fd = -1;
    device.callback = &callbacks;
    if (const int nError = snd_pcm_ioplug_create(&device, device.name, SND_PCM_STREAM_PLAYBACK, nMode); nError < 0)
        return nError;

    constexpr unsigned ACCESS = SND_PCM_ACCESS_RW_INTERLEAVED, FORMAT = SND_PCM_FORMAT_S16;
    constexpr unsigned PERIODS[] = {1 << 10, 1 << 11, 1 << 12, 1 << 13, 1 << 14, 1 << 15, 1 << 16};   // bytes
    snd_pcm_ioplug_set_param_list(&device, SND_PCM_IOPLUG_HW_ACCESS, 1, &ACCESS);
    snd_pcm_ioplug_set_param_list(&device, SND_PCM_IOPLUG_HW_FORMAT, 1, &FORMAT);
    snd_pcm_ioplug_set_param_list(&device, SND_PCM_IOPLUG_HW_PERIOD_BYTES, std::size(PERIODS), PERIODS);
    snd_pcm_ioplug_set_param_minmax(&device, SND_PCM_IOPLUG_HW_PERIODS, 2, 64);
    *ppPcm = device.pcm;
    return 0;
}

}   // namespace

extern "C"
{

    int snd_pcm_open(snd_pcm_t** ppPcm, const char* pName, snd_pcm_stream_t nStream, int nMode)
    {
        static const auto pNext = reinterpret_cast<decltype(&snd_pcm_open)>(dlsym(RTLD_NEXT, "snd_pcm_open"));
        return strcmp(pName, "powers") == 0 ? OpenPowersOfTwo(ppPcm, nMode) : pNext(ppPcm, pName, nStream, nMode);
    }

    // A positive answer limits what the library gets: 5 queued for 1000 frames writes just 5. Zero
    // or an error comes back with nothing written, and an empty queue lets all frames through. A
    // call for 0 frames still uses up an entry but goes on to the library with 0.
    snd_pcm_sframes_t snd_pcm_writei(snd_pcm_t* pPcm, const void* pData, snd_pcm_uframes_t nFrames)
    {
        static const auto pNext = reinterpret_cast<decltype(&snd_pcm_writei)>(dlsym(RTLD_NEXT, "snd_pcm_writei"));
        const long nResult = Take(g_alsaFaults.writeResults, long(nFrames));
        return nResult <= 0 && nFrames > 0 ? nResult
                                           : pNext(pPcm, pData, std::min(nFrames, snd_pcm_uframes_t(nResult)));
    }

    snd_pcm_state_t snd_pcm_state(snd_pcm_t* pPcm)
    {
        static const auto pNext = reinterpret_cast<decltype(&snd_pcm_state)>(dlsym(RTLD_NEXT, "snd_pcm_state"));
        return g_alsaFaults.bAsleep ? SND_PCM_STATE_SUSPENDED : pNext(pPcm);
    }

    // No room is free during the sleep, so an output that merely waited for room would wait for
    // ever.
    snd_pcm_uframes_t snd_pcm_status_get_avail(const snd_pcm_status_t* pStatus)
    {
        static const auto pNext =
            reinterpret_cast<decltype(&snd_pcm_status_get_avail)>(dlsym(RTLD_NEXT, "snd_pcm_status_get_avail"));
        return g_alsaFaults.bAsleep ? 0 : pNext(pStatus);
    }

    // Does not reach the library. Even its default answer of success leaves bAsleep set;
    // snd_pcm_prepare clears it.
    int snd_pcm_resume(snd_pcm_t*)
    {
        return Take(g_alsaFaults.resumeResults, 0);
    }

    int snd_pcm_hw_params(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters)
    {
        const int nResult = Take(g_alsaFaults.parameterResults, 0);
        return nResult < 0 ? nResult : Forward(snd_pcm_hw_params, "hw_params", pPcm, pParameters);
    }

    int snd_pcm_hw_params_set_period_time_near(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, unsigned* pTime,
                                               int* pDirection)
    {
        // Noted before the call, as the library may replace the value by the nearest one it
        // supports.
        g_alsaFaults.periodTimes.push_back(*pTime);
        return Forward(snd_pcm_hw_params_set_period_time_near, "hw_params_set_period_time_near", pPcm, pParameters,
                       pTime, pDirection);
    }

    int snd_pcm_hw_params_any(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters)
    {
        return Forward(snd_pcm_hw_params_any, "hw_params_any", pPcm, pParameters);
    }

    int snd_pcm_hw_params_set_access(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, snd_pcm_access_t nAccess)
    {
        return Forward(snd_pcm_hw_params_set_access, "hw_params_set_access", pPcm, pParameters, nAccess);
    }

    int snd_pcm_hw_params_set_format(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, snd_pcm_format_t nFormat)
    {
        return Forward(snd_pcm_hw_params_set_format, "hw_params_set_format", pPcm, pParameters, nFormat);
    }

    int snd_pcm_hw_params_set_rate(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, unsigned nRate, int nDirection)
    {
        return Forward(snd_pcm_hw_params_set_rate, "hw_params_set_rate", pPcm, pParameters, nRate, nDirection);
    }

    int snd_pcm_hw_params_set_channels(snd_pcm_t* pPcm, snd_pcm_hw_params_t* pParameters, unsigned nChannels)
    {
        return Forward(snd_pcm_hw_params_set_channels, "hw_params_set_channels", pPcm, pParameters, nChannels);
    }

    int snd_pcm_hw_params_get_buffer_size(const snd_pcm_hw_params_t* pParameters, snd_pcm_uframes_t* pSize)
    {
        return Forward(snd_pcm_hw_params_get_buffer_size, "hw_params_get_buffer_size", pParameters, pSize);
    }

    int snd_pcm_sw_params(snd_pcm_t* pPcm, snd_pcm_sw_params_t* pParameters)
    {
        return Forward(snd_pcm_sw_params, "sw_params", pPcm, pParameters);
    }

    // Builds a new map on each call, which the caller frees as it would the library's own. Null
    // stands for a device that does not name its channels.
    snd_pcm_chmap_t* snd_pcm_get_chmap(snd_pcm_t*)
    {
        return g_alsaFaults.pSpeakers ? snd_pcm_chmap_parse_string(g_alsaFaults.pSpeakers) : nullptr;
    }

    int snd_pcm_prepare(snd_pcm_t* pPcm)
    {
        // Comes before the refusal is checked, so even a prepare that fails ends the sleep.
        g_alsaFaults.bAsleep = false;
        return Forward(snd_pcm_prepare, "prepare", pPcm);
    }
}
