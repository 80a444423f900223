/*
 * Base for tests that load the tools library at run time and reach it through its exported
 * functions. SetUp opens the library, calls its Attach and only then asks for the tools interface;
 * TearDown calls Detach. The helpers for texts and registry keys go through m_pTools, so they need
 * a SetUp that succeeded.
 */
#pragma once

#include "interfaces/IKxRegistryKey.h"
#include "interfaces/IKxTools.h"
#include "tests/TemporaryHome.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <memory>
#include <string>

// Meets the tools library as any module does: by its exports and its interfaces.
class ToolsTest : public ::testing::Test
{
protected:
    void SetUp() override
    {
        setenv("LC_ALL", "C.UTF-8", 1);   // without any language nothing is translated
        const auto file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "libKxTools.so";
        m_pLibrary = dlopen(file.c_str(), RTLD_LAZY | RTLD_NODELETE);
        ASSERT_NE(m_pLibrary, nullptr) << dlerror();
        Attach();
        m_pTools = Find<IKxTools*(int)>("GetKxToolsDLL")(IKxTools::VERSION);
        ASSERT_NE(m_pTools, nullptr);
    }
    void TearDown() override { Detach(); }

    // T is a function type, not a pointer, such as void(int64_t). It has to match the export
    // exactly, since the cast checks nothing.
    template <typename T>
    T* Find(const char* pName)
    {
        return reinterpret_cast<T*>(dlsym(m_pLibrary, pName));
    }
    void Attach() { Find<void(int64_t)>("Attach")(100); }
    void Detach() { Find<void()>("Detach")(); }

    // The content of a text that the library handed over.
    std::wstring Take(wchar_t* pText)
    {
        // Copied before the library frees the original. A null becomes "(null)", so that a
        // comparison fails readably instead of crashing.
        const std::wstring text = pText ? pText : L"(null)";
        m_pTools->Free(pText);
        return text;
    }
    std::wstring Take(KxLibraryText text) { return Take(text.m_pText); }

    std::unique_ptr<IKxRegistryKey> OpenKey(const wchar_t* pPath)
    {
        return std::unique_ptr<IKxRegistryKey>(m_pTools->CreateRegistryKey(pPath, false, 0));
    }
    std::wstring GetString(const wchar_t* pPath, const wchar_t* pName)
    {
        return Take(OpenKey(pPath)->GetString(pName, L"(none)", 0, L"", 0));
    }
    bool SetString(const wchar_t* pPath, const wchar_t* pName, const wchar_t* pValue)
    {
        return OpenKey(pPath)->SetString(pName, pValue, 0, L"", 0);
    }

    // Built with the fixture, so it is there before SetUp loads the library, and it goes only
    // after TearDown has detached.
    const TemporaryHome m_home;
    void* m_pLibrary = nullptr;
    IKxTools* m_pTools = nullptr;
};
