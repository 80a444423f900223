/*
 * Wraps dlopen, dlsym and dlclose around one handle. Load closes what was open, opens the new file
 * and calls its "Attach"; Unload calls "Detach" while the code can still be reached, then closes.
 * Exceptions from either export end here and do not reach the caller.
 */
#include "KxCoreLib/system/KxLoadLibrary.h"

#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <cstdio>
#include <dlfcn.h>

void KxLoadLibrary::CallAttach() const
{
    const int64_t nLoadCount = int32_t(CProcessInfo::GetInstance()->NextLoadCount());
    if (auto* pAttach = reinterpret_cast<void (*)(int64_t)>(GetProcAddressA("Attach")))
        pAttach(nLoadCount);
}

bool KxLoadLibrary::Load(const wchar_t* pFileName, int nMode)
{
    // Comes before the name is checked, so a call with an empty name still closes the old library.
    Unload();
    if (!pFileName || !*pFileName)
        return false;

    KxString error;
    try
    {
        m_pHandle = dlopen(KxNativePath(pFileName), RTLD_LAZY | RTLD_NODELETE);
        if (m_pHandle)
        {
            CallAttach();
            return true;
        }
        // Read right after the failed dlopen, since a later dl call may replace or clear the text.
        error.SetUTF8(dlerror());
        error.DebugOutput(true);
    }
    catch (...)
    {
        // A library that could not set itself up is not told to shut down either.
        if (m_pHandle)
            dlclose(m_pHandle);
        m_pHandle = nullptr;
    }

    const uint32_t nError = GetLastError();
    if (nMode < 0)
        LogFormat(1, L"KxLoadLibrary", L"Loading %s failed, error: %d", pFileName, nError);
    printf("\n\nERROR in KxLoadLibrary: error=%s, file=%s\n\n", KxStringUTF8(error).GetText(),
           KxStringUTF8(pFileName).GetText());
    fflush(stdout);
    return false;
}

void KxLoadLibrary::Unload()
{
    if (!m_pHandle)
        return;
    try
    {
        if (auto* pDetach = reinterpret_cast<void (*)()>(GetProcAddressA("Detach")))
            pDetach();
        dlclose(m_pHandle);
    }
    catch (...)
    {
        // A library that failed to shut down may still be in use: it stays open.
    }
    // Forgotten even if "Detach" threw: the object then counts as not loaded and can take another
    // file.
    m_pHandle = nullptr;
}

void* KxLoadLibrary::GetProcAddress(const wchar_t* pName) const
{
    return m_pHandle ? dlsym(m_pHandle, KxStringUTF8(pName)) : nullptr;
}

void* KxLoadLibrary::GetProcAddressA(const char* pName) const
{
    return m_pHandle ? dlsym(m_pHandle, pName) : nullptr;
}
