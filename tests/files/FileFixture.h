#pragma once

#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/TemporaryHome.h"
#include "tests/text/PrintKxString.h"

#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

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

private:
    const TemporaryHome m_folder;
};
