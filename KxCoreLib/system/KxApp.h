#pragma once

#include "KxCoreLib/system/KxCommandLine.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <cstdint>

// The one application object of a program or library: where it as a whole starts and stops. It is a global that is
// constructed before every other one.
class KxApp
{
public:
    enum Reason
    {
        DETACH = 0,
        ATTACH = 1
    };

    KxApp();
    virtual ~KxApp();

    // The host attached or detached. The first attach initialises and answers how that went, and so does the next one
    // after a failure; the last detach runs the exit step. Any thread may call it.
    virtual int DllMain(void* hInstance, uint32_t nReason, void* pReserved);
    // A program's whole run; answer with the exit code.
    virtual int Main(void* hInstance, intptr_t nUnused, int nShow);
    virtual int RunInstance();
    virtual bool InitInstance() { return true; }
    virtual bool ExitInstance() { return true; }
    virtual void Run() {}
    virtual bool OnHook8() { return true; }
    virtual void OnHook9() {}
    virtual bool OnHook10() { return true; }

    void SetExitCode(int nExitCode) { m_nExitCode = nExitCode; }
    void* GetInstanceHandle() const { return m_hInstance.load(std::memory_order_relaxed); }

    // Null before the application object is constructed, and in programs without one.
    static KxApp* GetApp() { return s_pApp; }

private:
    int Attach(void* hInstance);
    int Detach();

    static KxApp* s_pApp;

    std::atomic<void*> m_hInstance{nullptr};
    int m_nShow = 0;
    KxCommandLine m_commandLine;
    int m_nExitCode = 0;
    KxStringUniqueList<KxString, false> m_uniqueStrings;
    KxCriticalSection m_attachLock;   // held while the library initialises: nobody finds it half done
    int m_nAttachCount = 0;           // m_attachLock
    bool m_bInitialised = false;      // m_attachLock
    KxStringArray m_strings;
};

// The application object of a library that a host loads: opens the tools library at the start and closes every sibling
// library at the end.
class KxDllApp : public KxApp
{
public:
    bool InitInstance() override;
    bool ExitInstance() override;
    virtual bool LoadToolsLibrary();
    virtual bool IgnoreAbortSignal();
    virtual void OnHook13() {}
    virtual bool ShouldLoadToolsLibrary() { return true; }
};

// Installed for SIGHUP by KxApp::Main.
void HangupSignalHandler(int nSignal);
