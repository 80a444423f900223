#pragma once

#include <filesystem>

// The environment variable VELMORA_HOME moves both into one folder, so that tests and second installations leave a
// person's own settings alone. The folders need not exist.
std::filesystem::path GetUserDataFolder();
std::filesystem::path GetUserSettingsFolder();
