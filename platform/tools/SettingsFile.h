#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Settings as an .ini file, one key to a section: "[\]" is the key itself ("[]" in older files), "[Name]" a subkey. A
// section "[-Name]" deletes that subkey with everything below it before what follows is written; "[-]" stands for
// everything below the key that is read back.

// Writes the key at path. Subkeys limit it to those, each with everything below; an empty one means the key's own
// values.
bool ExportSettings(const std::filesystem::path& file, const std::string& path,
                    const std::vector<std::string>* pSubKeys);

// Reads the file back below path: all of it, or nothing when it cannot be read.
bool ImportSettings(const std::filesystem::path& file, const std::string& path);
