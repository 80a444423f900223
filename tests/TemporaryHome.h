#pragma once

#include <cstdlib>
#include <filesystem>

// A folder of its own for the settings and data of one test, gone with it. Make it before the tools library is
// attached.
class TemporaryHome
{
public:
    TemporaryHome()
    {
        std::string name = (std::filesystem::temp_directory_path() / "velmora-XXXXXX").string();
        m_folder = mkdtemp(name.data());
        setenv("VELMORA_HOME", m_folder.c_str(), 1);
    }
    ~TemporaryHome()
    {
        std::error_code ignored;
        std::filesystem::remove_all(m_folder, ignored);
        unsetenv("VELMORA_HOME");
    }
    TemporaryHome(const TemporaryHome&) = delete;
    TemporaryHome& operator=(const TemporaryHome&) = delete;

    const std::filesystem::path& GetFolder() const { return m_folder; }

private:
    std::filesystem::path m_folder;
};
