#pragma once

#include <string>

struct KxAudioFormat;

// What a person is told about a device.

// For snd_lib_error_set_handler: keeps what ALSA would write to standard error, for the explanations below.
void NoteAlsaMessage(const char*, int, const char*, int, const char* pFormat, ...);

std::string DescribeFormat(const KxAudioFormat& format);   // "24 bits, 96 kHz, stereo"

// The device that the ALSA output opens under this name.
std::string GetOpenedDevice(const std::string& device);

// There is a card, or somebody has set up something else to play on.
bool HasSound();
// The device opens, but its conversion loses some of the channels.
bool LeavesOutChannels(const std::string& device, const KxAudioFormat& format);

std::string ExplainFailure(const std::string& device);   // to open; empty when it does
// Looks for the reason why the device did not open for this format. The sample format is the one that the settings ask
// for, or empty; the command is what the person typed, without the choice of a device.
std::string ExplainRefusal(const std::string& device, const KxAudioFormat& format, const std::string& sampleFormat,
                           const std::string& command);
