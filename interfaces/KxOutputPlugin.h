#pragma once

#include "interfaces/KxAudioFormat.h"

class IKxAudioOutput;

// What libKxOutput.so exports. A player loads it and finds these functions by their names.

enum KxOutputId
{
    KX_NULL_OUTPUT = 7,   // plays into nothing, in real time
    KX_ALSA_OUTPUT = 9,
};

// What the device of the ALSA output gets, by the number in the zone's setting "ALSA Output Format".
struct KxAlsaFormat
{
    const char* m_pName;   // ALSA's, but for the first
    uint32_t m_nContainerFormat;
};
inline constexpr KxAlsaFormat KX_ALSA_FORMATS[] = {
    {"auto", KX_CONTAINER_ANY},   // the first of the next four that the device takes
    {"S32_LE", KX_CONTAINER_S32}, {"S24_3LE", KX_CONTAINER_S24_PACKED}, {"S24_LE", KX_CONTAINER_S24_LOW},
    {"S16_LE", KX_CONTAINER_S16}, {"FLOAT_LE", KX_CONTAINER_FLOAT},     {"FLOAT64_LE", KX_CONTAINER_DOUBLE},
};

extern "C"
{
    // The first call, and the last one after every output is gone. 0 says that the library cannot work here.
    [[gnu::visibility("default")]] int Attach(void* hInstance);
    [[gnu::visibility("default")]] int Detach();

    // Makes an output, which the player deletes. 0; or -1, and the pointer is null.
    [[gnu::visibility("default")]] int GetOutputPlugin(int nId, IKxAudioOutput** ppOutput);

    // Lists the outputs in the settings below "Plugins\\Output", where players look for them. Answers with 0.
    [[gnu::visibility("default")]] int DllRegisterServer();
}
