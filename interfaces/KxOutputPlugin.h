#pragma once

class IKxAudioOutput;

// What libKxOutput.so exports. A player loads it and finds these functions by their names.

enum KxOutputId
{
    KX_NULL_OUTPUT = 7,   // plays into nothing, in real time
    KX_ALSA_OUTPUT = 9,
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
