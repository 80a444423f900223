#pragma once

#include "KxCoreLib/system/CProcessInfo.h"

#include <dlfcn.h>
#include <filesystem>
#include <gtest/gtest.h>

// Puts a tools library that records its calls in place of the real one for the length of a test.
class RecordingTools : public ::testing::Test
{
protected:
    void SetUp() override
    {
        UseFolder(GetFolder());
        m_hLibrary = dlopen((GetFolder() / "libKxTools.so").c_str(), RTLD_LAZY | RTLD_NODELETE);
        ASSERT_NE(m_hLibrary, nullptr) << dlerror();
    }
    void TearDown() override { UseFolder(GetFolder().parent_path()); }

    template <class FUNCTION>
    FUNCTION* Find(const char* pName) const
    {
        return reinterpret_cast<FUNCTION*>(dlsym(m_hLibrary, pName));
    }
    static std::filesystem::path GetFolder()
    {
        return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "recording";
    }
    static void UseFolder(const std::filesystem::path& folder)
    {
        KxString path;
        path.SetUTF8(folder.c_str());
        CProcessInfo::GetInstance()->SetLibraryFolder(path);
    }

private:
    void* m_hLibrary = nullptr;
};
