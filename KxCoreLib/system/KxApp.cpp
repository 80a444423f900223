/*
 * Runs the life of the application object: InitInstance, then the work, then ExitInstance. A host
 * enters through DllMain, where a locked count of attaches tells which detach is the last; a
 * program enters through Main or RunInstance. ExitInstance also runs after InitInstance has
 * answered false, so overrides must cope with a half-done start.
 */
#include "KxCoreLib/system/KxApp.h"

#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTools.h"

#include <csignal>
#include <cstdio>
#include <unistd.h>

constinit KxApp* KxApp::s_pApp = nullptr;

KxApp::KxApp()
{
    s_pApp = this;
}

// Libraries are still unloaded when the object of a program's own function has gone.
KxApp::~KxApp()
{
    if (s_pApp == this)
        s_pApp = nullptr;
}

int KxApp::DllMain(void* hInstance, uint32_t nReason, void* /*pReserved*/)
{
    if (nReason == ATTACH)
        return Attach(hInstance);
    return nReason == DETACH ? Detach() : true;
}

int KxApp::Attach(void* hInstance)
{
    KxCriticalSectionLock lock(&m_attachLock);
    // Raised even if the start fails, so that each attach is matched by a detach. Attach twice and
    // detach twice: the count goes 1, 2, 1, 0, and ExitInstance runs at 0.
    m_nAttachCount++;
    if (m_bInitialised)
        return true;
    m_hInstance = hInstance;
    // Set first: an attach from within the initialisation must not start another one.
    m_bInitialised = true;
    try
    {
        m_bInitialised = InitInstance();
    }
    catch (...)
    {
        m_bInitialised = false;
    }
    if (!m_bInitialised)
        ExitInstance();
    return m_bInitialised;
}

int KxApp::Detach()
{
    KxCriticalSectionLock lock(&m_attachLock);
    if (m_nAttachCount == 0 || --m_nAttachCount > 0)
        return true;
    m_bInitialised = false;
    ExitInstance();
    return true;
}

int KxApp::Main(void* hInstance, intptr_t /*nUnused*/, int nShow)
{
    m_hInstance = hInstance;
    m_nShow = nShow;
    if (!InitInstance())
    {
        ExitInstance();
        return m_nExitCode;
    }
    struct sigaction action = {};
    action.sa_handler = HangupSignalHandler;
    sigemptyset(&action.sa_mask);
    if (sigaction(SIGHUP, &action, nullptr) != 0)
        fputs("Linux sigaction failure. Hangup will NOT be caught!\n", stderr);
    Run();
    ExitInstance();
    return m_nExitCode;
}

int KxApp::RunInstance()
{
    if (InitInstance())
        Run();
    ExitInstance();
    return m_nExitCode;
}

bool KxDllApp::InitInstance()
{
    if (!KxApp::InitInstance())
        return false;
    KxStringGlobals::GetInstance()->BuildCharacterTables(true);
    // A tools library that does not load fails the whole start; in Attach, ExitInstance then
    // unloads the siblings.
    return !ShouldLoadToolsLibrary() || LoadToolsLibrary();
}

bool KxDllApp::ExitInstance()
{
    KxLibraryLoader::GetInstance().UnloadAll(true);
    return KxApp::ExitInstance();
}

bool KxDllApp::LoadToolsLibrary()
{
    return KxTools::LoadToolsLibrary(KxString(), true);
}

bool KxDllApp::IgnoreAbortSignal()
{
    signal(SIGABRT, SIG_IGN);
    return true;
}

void HangupSignalHandler(int /*nSignal*/)
{
    static constexpr char MESSAGE[] = "Received a hangup signal, will exit!\n";
    // A signal handler may call write but not stdio. The length leaves out the closing null.
    [[maybe_unused]] const ssize_t nWritten = write(STDERR_FILENO, MESSAGE, sizeof(MESSAGE) - 1);
    SetHangupFlag();
}
