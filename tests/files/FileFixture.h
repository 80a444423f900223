#pragma once

#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/TemporaryHome.h"
#include "tests/text/PrintKxString.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

// An empty folder for one test, with the tools library that lies beside the test program.
class FileFixture : public testing::Test
{
protected:
    void SetUp() override { ASSERT_NE(KxTools::GetTools(true), nullptr); }
    void TearDown() override { KxLibraryLoader::GetInstance().UnloadAll(true); }

    std::string GetPath(const std::string& name) const { return m_folder.GetFolder().string() + "/" + name; }
    static KxString ToText(const std::string& path) { return KxNativePath::ToText(path.c_str()); }
    KxString GetText(const std::string& name) const { return ToText(GetPath(name)); }

    // Makes the folders above it too.
    std::string Write(const std::string& name, const std::string& content) const
    {
        const std::string path = GetPath(name);
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        std::ofstream(path, std::ios::binary) << content;
        return path;
    }
    // "-" for a missing file.
    static std::string ReadFile(const std::string& path)
    {
        std::ifstream file(path, std::ios::binary);
        if (!file)
            return "-";
        return std::string(std::istreambuf_iterator<char>(file), {});
    }
    std::string Read(const std::string& name) const { return ReadFile(GetPath(name)); }
    bool Exists(const std::string& name) const
    {
        return std::filesystem::exists(std::filesystem::symlink_status(GetPath(name)));
    }

    // Everything below a folder, sorted.
    std::vector<std::string> List(const std::string& folder) const
    {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(GetPath(folder)))
            names.push_back(entry.path().lexically_relative(GetPath(folder)).string());
        std::sort(names.begin(), names.end());
        return names;
    }

    // A folder on another file system than the test's own folder; empty without one.
    static std::string GetOtherFileSystem()
    {
        struct stat own;
        struct stat other;
        const bool bOther = stat(std::filesystem::temp_directory_path().c_str(), &own) == 0 &&
                            stat("/dev/shm", &other) == 0 && own.st_dev != other.st_dev &&
                            access("/dev/shm", W_OK) == 0;
        return bOther ? "/dev/shm/velmora-test-" + std::to_string(getpid()) : "";
    }

    // Runs something in a process of its own and tells whether it answered true.
    static bool RunInChild(const std::function<bool()>& function)
    {
        const pid_t nChild = fork();
        if (nChild == 0)
            _exit(function() ? 0 : 1);
        int nStatus = 0;
        waitpid(nChild, &nStatus, 0);
        return WIFEXITED(nStatus) && WEXITSTATUS(nStatus) == 0;
    }

private:
    const TemporaryHome m_folder;
};
