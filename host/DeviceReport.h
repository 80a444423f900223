#pragma once

#include <string>

struct KxAudioFormat;

// What a person is told about a device.

std::string DescribeFormat(const KxAudioFormat& format);   // "24 bits, 96 kHz, stereo"

// The device that the ALSA output opens under this name.
std::string GetOpenedDevice(const std::string& device);

// A device can be there and refuse a format, or be busy.
bool HasDevice(const std::string& device);
// The device opens, but its conversion loses some of the channels.
bool LeavesOutChannels(const std::string& device, const KxAudioFormat& format);

// Looks for the reason why the device did not open for this format. The sample format is the one that the settings ask
// for, or empty; the command is what the person typed, without the choice of a device.
std::string ExplainRefusal(const std::string& device, const KxAudioFormat& format, const std::string& sampleFormat,
                           const std::string& command);
