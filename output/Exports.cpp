/*
 * Gives the host its C entry points: they hand out an output by number, start and end the library,
 * and write its registration. CreateOutput picks the plug-in, and GuardedOutput wraps it, so that
 * its calls, except the one for the sleep timing, pass through Guard and turn an exception into a
 * result. Attach clears away leftover process records before it wakes the application object;
 * Detach goes to the same object, whose exit ends the settings dialog first. Registration uses
 * bare outputs, just long enough to ask each for its name, under a single Guard.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxDllString.h"
#include "interfaces/KxOutputPlugin.h"
#include "interfaces/KxProcessRecord.h"
#include "output/CALSAPlugin.h"
#include "output/CNullOutputPlugin.h"
#include "output/CSettingsTurn.h"

#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>
#include <sys/mman.h>

namespace
{

constexpr const wchar_t* OUTPUTS_KEY = L"Plugins\\Output";

// Hosts may be written in any language: what goes wrong in an output reaches them as a result, never as an exception.
template <class Function>
int Guard(int nFailure, Function function) noexcept
{
    // The caller picks nFailure per operation, so it has to be a result the host can already get
    // from that operation: -1 for a refusal, 0 where nothing was done.
    try
    {
        return function();
    }
    catch (...)
    {
        return nFailure;
    }
}

// Owns the real output and lives as long as the host keeps the pointer from GetOutputPlugin. A new
// operation of the interface needs its own Guard here.
class GuardedOutput final : public IKxAudioOutput
{
public:
    explicit GuardedOutput(std::unique_ptr<IKxAudioOutput> pOutput) : m_pOutput(std::move(pOutput)) {}

    int Open(KxAudioFormat* pPlay, const KxAudioFormat* pStream) override
    {
        return Guard(-1, [&] { return m_pOutput->Open(pPlay, pStream); });
    }
    int GetPlayed() override
    {
        // An exception counts as nothing played, so the host's position stands still instead of
        // jumping.
        return Guard(0, [&] { return m_pOutput->GetPlayed(); });
    }
    int Write(IKxAudioSource* pSource) override
    {
        return Guard(0, [&] { return m_pOutput->Write(pSource); });
    }
    int GetSleepTiming() override { return m_pOutput->GetSleepTiming(); }
    int GetInformation(int nInfo, IKxDllString* pText) override
    {
        return Guard(-1, [&] { return m_pOutput->GetInformation(nInfo, pText); });
    }
    int SetInformation(int nInfo, const wchar_t* pText) override
    {
        return Guard(-1, [&] { return m_pOutput->SetInformation(nInfo, pText); });
    }
    int DoCommand(int nCommand, intptr_t nArgument) override
    {
        return Guard(-1, [&] { return m_pOutput->DoCommand(nCommand, nArgument); });
    }

private:
    std::unique_ptr<IKxAudioOutput> m_pOutput;
};

std::unique_ptr<IKxAudioOutput> CreateOutput(int nId)
{
    // An unknown number gives null, which GetOutputPlugin reports as -1. The log scope below
    // covers the construction of the ALSA output as well, as the return value is built before the
    // scope ends.
    if (nId == KX_NULL_OUTPUT)
        return std::make_unique<CNullOutputPlugin>();
    if (nId != KX_ALSA_OUTPUT)
        return nullptr;
    KxLogScope log(64, L"GetPlugins::ALSA", false);
    return std::make_unique<CALSAPlugin>();
}

// Earlier versions registered outputs that no longer exist, in either of the ways to open the key.
void RemoveStaleRecords()
{
    for (bool bCreate : {false, true})
    {
        KxRegistryKey key(OUTPUTS_KEY, bCreate, 0);
        for (const wchar_t* pName : {L"Windows Audio Session API (WASAPI)",
                                     L"Windows Audio Session API (WASAPI) [event style]", L"WASAPI - Event Style"})
            key.DeleteSubKey(pName, false);
    }
}

void RegisterOutput(int nId, IKxAudioOutput& output)
{
    // The answer writes into name, which then serves as both the subkey and the start of the
    // description; so the question has to come before the key is opened.
    KxString name;
    KxDllString answer(name);
    output.GetInformation(KX_AUDIO_OUTPUT_INFO_NAME, &answer);

    KxRegistryKey key(FormatString(L"%s\\%s", OUTPUTS_KEY, name), true, 0);
    const auto setText = [&](const wchar_t* pValue, const KxString& text) { key.SetString(pValue, text, 0, L"", 0); };
    key.SetInt(L"IVersion", 1, 0, 0);
    setText(L"Company", L"Velmora, Inc.");
    setText(L"Path", KxFileSystem::GetModuleFilename());
    key.SetInt(L"Index", nId, 0, 0);
    setText(L"Version", L"1.0.7");
    setText(L"URL", L"https://velmora.example/");
    setText(L"Copyright", L"Copyright (c) Velmora, Inc.");
    setText(L"Description", FormatString(L"%s (part of main Velmora main output plug-ins)", name));
}

// A player that was killed leaves its record in shared memory.
void RemoveRecordsOfEndedProcesses()
{
    std::error_code error;
    // With the error code, a directory that cannot be read gives the end iterator, and the loop
    // does nothing instead of throwing.
    for (std::filesystem::directory_iterator entry("/dev/shm", error), end; entry != end; entry.increment(error))
    {
        const std::string name = "/" + entry->path().filename().string();
        // Takes the digits behind the last parenthesis: "(1234)" gives 1234. Without a parenthesis
        // rfind gives npos, the sum wraps to 0, and atoi stops at the slash with 0.
        const int nProcess = atoi(name.c_str() + name.rfind('(') + 1);
        // Rebuilding the name from the number keeps segments of other programs out of this. Signal
        // 0 just asks whether the process exists; a live process of another user fails with EPERM,
        // not ESRCH, and keeps its record.
        if (name == KxProcessRecord::GetSegmentName(nProcess) && kill(nProcess, 0) != 0 && errno == ESRCH)
            shm_unlink(name.c_str());
    }
}

}   // namespace

// Each library has one application object, which tells it when the host comes and goes.
class KxOutputApp final : public KxDllApp
{
public:
    bool InitInstance() override
    {
        CSettingsTurn::Allow();
        return KxDllApp::InitInstance();
    }
    bool ExitInstance() override
    {
        // Has to precede the base class's exit, as an open dialog may still be using what that
        // takes down.
        CSettingsTurn::End();
        return KxDllApp::ExitInstance();
    }
};
// Constructed before, and destroyed after, every other object of the library.
[[gnu::init_priority(101)]] static KxOutputApp s_app;

extern "C"
{

    int GetOutputPlugin(int nId, IKxAudioOutput** ppOutput)
    {
        *ppOutput = nullptr;
        return Guard(-1,
                     [&]
                     {
                         // Until the wrapper exists, the plug-in belongs to this pointer. If the
                         // allocation throws, the plug-in is freed, Guard answers -1, and the
                         // host's pointer is still null.
                         std::unique_ptr<IKxAudioOutput> pOutput = CreateOutput(nId);
                         if (!pOutput)
                             return -1;
                         *ppOutput = new GuardedOutput(std::move(pOutput));
                         return 0;
                     });
    }

    int Attach(void* hInstance)
    {
        return Guard(0,
                     [&]
                     {
                         RemoveRecordsOfEndedProcesses();
                         KxApp* pApp = KxApp::GetApp();
                         return pApp ? pApp->DllMain(hInstance, KxApp::ATTACH, nullptr) : 0;
                     });
    }

    int Detach()
    {
        KxApp* pApp = KxApp::GetApp();
        return pApp ? Guard(0, [&] { return pApp->DllMain(nullptr, KxApp::DETACH, nullptr); }) : 0;
    }

    int DllRegisterServer()
    {
        return Guard(0,
                     []
                     {
                         RemoveStaleRecords();
                         // The temporary output lives until RegisterOutput returns, so the
                         // reference stays valid for the call.
                         for (int nId : {KX_NULL_OUTPUT, KX_ALSA_OUTPUT})
                             RegisterOutput(nId, *CreateOutput(nId));
                         return 0;
                     });
    }
}
