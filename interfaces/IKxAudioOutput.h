#pragma once

#include <cstdint>

class IKxDllString;
struct KxAudioFormat;

// Where an output gets its samples from. The host owns it.
class IKxAudioSource
{
public:
    // Fills the buffer with at most nBytes of interleaved samples in the given container format (KxContainerFormat) and
    // returns the bytes written. The null output asks for KX_CONTAINER_ANY: samples as the played format has them.
    virtual int Read(void* pBuffer, int nBytes, uint32_t nContainerFormat, int nReserved) = 0;

protected:
    ~IKxAudioSource() = default;
};

// What GetInformation and SetInformation understand. An output answers -1 to what it does not know.
enum KxAudioOutputInfo
{
    KX_AUDIO_OUTPUT_INFO_NAME = 0,
    KX_AUDIO_OUTPUT_INFO_IDENTITY = 4,
    // Set: the player's zone, 0 until then. Its settings hold from the next Open on, and a device is chosen for it.
    KX_AUDIO_OUTPUT_INFO_ZONE = 5,
    KX_AUDIO_OUTPUT_INFO_FLAG = 10,
    KX_AUDIO_OUTPUT_INFO_CONTAINER_FORMAT = 9,
    KX_AUDIO_OUTPUT_INFO_LATENCY = 11,
    KX_AUDIO_OUTPUT_INFO_LAST_ERROR = 12,
    // Get: "(LENGTH:INDEX|NAME|NAME...)(LENGTH:DESCRIPTION|DESCRIPTION...)", where | is the character 1 and the index
    // that of the chosen device, from 0. Set: the index of one. A device that is not in the list is chosen in the
    // settings, with the value "Output Descriptor" of the key "Zones\\ZONE\\ALSA".
    KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST = 13,
    // Get: how the settings want DSD, 1 native, 2 over PCM. Open refuses native DSD while it is 2.
    KX_AUDIO_OUTPUT_INFO_DSD_FORM = 14,
};

enum KxAudioOutputCommand
{
    // Argument: 1 pauses, 0 resumes. Write must go on in a pause: it sends silence, without which a DSD receiver
    // clicks.
    KX_AUDIO_OUTPUT_COMMAND_PAUSE = 0,
    // Drops what waits in the null output. The ALSA output plays it all the same: after a seek the old place is heard
    // for as long as the buffer, 0.4 seconds unless the zone's setting "Buffer Time" (microseconds) says less.
    KX_AUDIO_OUTPUT_COMMAND_FLUSH = 1,
    // Shows the settings until the user closes them; argument: the parent window, or 0. The call lasts as long, and so
    // belongs on a thread of its own: on that of the player's windows none of them would be painted meanwhile. There is
    // one settings dialog at a time in the process: while it is open, every further command answers -1, and so does one
    // without a display, or whose dialog ends with the player. The output may be deleted while it is open.
    // SDL holds the pointer while a button is down: its players open the settings when the button goes up.
    KX_AUDIO_OUTPUT_COMMAND_CONFIGURE = 4,
};

// An output of the plug-in. The host deletes it, which waits until everything written has been played. A sound shorter
// than the buffer only starts then.
// One thread opens, writes and asks for the position; commands and information may come from others meanwhile.
class IKxAudioOutput
{
public:
    virtual ~IKxAudioOutput() = default;
    // Returns 0; or -1, and the log on standard error tells why. The first record comes back as the format that is
    // really played. May be called again, and then first waits until all has been heard. Each call reads the settings
    // anew.
    virtual int Open(KxAudioFormat* pPlay, const KxAudioFormat* pStream) = 0;
    // Bytes of the played format that have left the output since the previous call. Some sound servers never count the
    // last 20 to 40 ms: delete the output to wait for the end, not until the sum is what was written.
    virtual int GetPlayed() = 0;
    // Takes what the device has room for and returns the bytes taken, or a negative code when nothing was asked for. In
    // a pause these are bytes of silence: a player's position is the sum of GetPlayed, which leaves them out.
    // A device that has gone takes nothing any more, also when it is back: after some seconds without a byte taken or
    // played, open the output again.
    virtual int Write(IKxAudioSource* pSource) = 0;
    // Milliseconds to wait between two calls of Write.
    virtual int GetSleepTiming() = 0;
    virtual int GetInformation(int nInfo, IKxDllString* pText) = 0;
    virtual int SetInformation(int nInfo, const wchar_t* pText) = 0;
    virtual int DoCommand(int nCommand, intptr_t nArgument) = 0;
};
