#pragma once

#include <cstdint>

class IKxDllString;
struct KxAudioFormat;

// Where an output gets its samples from. The host owns it.
class IKxAudioSource
{
public:
    // Fills the buffer with at most nBytes of interleaved samples in the given container format (KxContainerFormat) and
    // returns the bytes written.
    virtual int Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int nReserved) = 0;

protected:
    ~IKxAudioSource() = default;
};

// What GetInformation and SetInformation understand. An output answers -1 to what it does not know.
enum KxAudioOutputInfo
{
    KX_AUDIO_OUTPUT_INFO_NAME = 0,
    KX_AUDIO_OUTPUT_INFO_IDENTITY = 4,
    KX_AUDIO_OUTPUT_INFO_ZONE = 5,
    KX_AUDIO_OUTPUT_INFO_FLAG = 10,
    KX_AUDIO_OUTPUT_INFO_CONTAINER_FORMAT = 9,
    KX_AUDIO_OUTPUT_INFO_LATENCY = 11,
    KX_AUDIO_OUTPUT_INFO_LAST_ERROR = 12,
    KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST = 13,   // get: the devices and the current one; set: the index of one
    KX_AUDIO_OUTPUT_INFO_DSD_FORM = 14,             // 1 native DSD, 2 DSD over PCM
};

enum KxAudioOutputCommand
{
    KX_AUDIO_OUTPUT_COMMAND_PAUSE = 0,   // argument: 1 pauses, 0 resumes
    KX_AUDIO_OUTPUT_COMMAND_FLUSH = 1,
    KX_AUDIO_OUTPUT_COMMAND_CONFIGURE = 4,   // argument: the parent window
};

// An output of the plug-in. The host deletes it, which waits until everything written has been played.
// One thread opens, writes and asks for the position; commands and information may come from others meanwhile.
class IKxAudioOutput
{
public:
    virtual ~IKxAudioOutput() = default;
    // Returns 0 or -1. The first record comes back as the format that is really played.
    virtual int Open(KxAudioFormat* pPlay, const KxAudioFormat* pStream) = 0;
    // Bytes of the played format that have left the output since the previous call. Some sound servers never count the
    // last 20 to 40 ms: delete the output to wait for the end, not until the sum is what was written.
    virtual int GetPlayed() = 0;
    // Takes what the device has room for and returns the bytes taken, or a negative code when nothing was asked for.
    virtual int Write(IKxAudioSource* pSource) = 0;
    // Milliseconds to wait between two calls of Write.
    virtual int GetSleepTiming() = 0;
    virtual int GetInformation(int nInfo, IKxDllString* pText) = 0;
    virtual int SetInformation(int nInfo, const wchar_t* pText) = 0;
    virtual int DoCommand(int nCommand, intptr_t nArgument) = 0;
};
