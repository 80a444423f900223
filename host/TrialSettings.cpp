#include "host/TrialSettings.h"

#include "host/Installation.h"
#include "interfaces/IKxRegistryKey.h"

#include <cerrno>
#include <chrono>
#include <iostream>
#include <stdexcept>
#include <sys/file.h>
#include <thread>

static constexpr const wchar_t* DEVICE = L"Output Descriptor";
static constexpr const char* REFUSED = "The output's settings cannot be written, so it cannot play as asked.";

// ALSA's names are 8-bit texts, which the settings hold with one character for each byte.
static std::wstring Widen(const std::string& text)
{
    return {reinterpret_cast<const unsigned char*>(text.data()),
            reinterpret_cast<const unsigned char*>(text.data()) + text.size()};
}

// The program itself is a file that all players have. One whose device hangs keeps nobody for long.
static FILE* WaitForTurn()
{
    using namespace std::chrono_literals;
    FILE* pProgram = fopen("/proc/self/exe", "re");
    const auto isTaken = [&]   // never on a disk that knows no locks
    { return flock(fileno(pProgram), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
    for (int nTriesLeft = 300; pProgram && nTriesLeft > 0 && isTaken(); --nTriesLeft)
        std::this_thread::sleep_for(10ms);
    return pProgram;
}

TrialSettings::TrialSettings(const Installation& installation, int nZone)
    : m_pTurn(WaitForTurn(), fclose), m_pKey(installation.OpenSettings(nZone)), m_device(installation.GetDevice(nZone))
{
}

void TrialSettings::Undo()
{
    for (const auto& undo : m_undo)
        if (!undo())
            std::cerr << "The settings from before could not be stored again.\n";
    m_undo.clear();
}

void TrialSettings::SetDevice(const std::string& name)
{
    const auto store = [this](const std::string& device)
    { return m_pKey->SetString(DEVICE, Widen(device).c_str(), 0, L"", 0); };
    if (!store(name))
        throw std::runtime_error(REFUSED);
    m_undo.push_back([=, this] { return store(m_device); });
}

void TrialSettings::SetInt(const wchar_t* pName, int nValue)
{
    const int nBefore = m_pKey->GetInt(pName, -1, 0, 0);
    if (!m_pKey->SetInt(pName, nValue, 0, 0))
        throw std::runtime_error(REFUSED);
    m_undo.push_back([=, this]
                     { return nBefore < 0 ? m_pKey->DeleteValue(pName) : m_pKey->SetInt(pName, nBefore, 0, 0); });
}
