/*
 * Sends log lines to a file or standard error and to registered outputs. Log and LogA first test
 * the category against m_nWanted without the lock, so that unwanted lines are not even formatted.
 * Write then takes the lock, reads the settings if they are not known yet, and tests again with
 * m_nCategories, because m_nWanted lets more through while outputs are registered.
 */
#include "platform/tools/LogManager.h"

#include "platform/text/Utf8.h"
#include "platform/tools/FormatText.h"
#include "platform/tools/SettingsStore.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <fcntl.h>
#include <unistd.h>

namespace
{

// A setting of another type counts as missing.
template <typename T>
T GetSetting(const char* pName, const T& valueWithout)
{
    const std::optional<SettingsValue> value = GetSettingsStore().Get("Log", pName);
    return value && std::holds_alternative<T>(*value) ? std::get<T>(*value) : valueWithout;
}

std::string GetTimeText()
{
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    tm parts;
    localtime_r(&now.tv_sec, &parts);
    char date[32];
    char text[48];
    std::strftime(date, sizeof(date), "%F %T", &parts);
    std::snprintf(text, sizeof(text), "%s.%03ld", date, now.tv_nsec / 1'000'000);
    return text;
}

}   // namespace

void LogManager::Log(uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat, KxFormatArg** ppArgs,
                     int nArgs)
{
    if (!(nCategory & m_nWanted.load(std::memory_order_relaxed)))
        return;
    const std::wstring_view format = pFormat ? pFormat : L"";
    const std::wstring function = pFunction && *pFunction ? std::wstring(pFunction) + L": " : std::wstring();
    // Without an argument array the format is plain text, and its percent signs stay.
    Write(nCategory, function + (ppArgs ? FormatText(format, ppArgs, nArgs) : std::wstring(format)));
}

void LogManager::LogA(uint32_t nCategory, const wchar_t* pFunction, const char* pFormat, KxFormatArg** ppArgs,
                      int nArgs)
{
    if (nCategory & m_nWanted.load(std::memory_order_relaxed))
        Log(nCategory, pFunction, ToWide(pFormat ? pFormat : "").c_str(), ppArgs, nArgs);
}

void LogManager::Write(uint32_t nCategory, const std::wstring& line)
{
    std::lock_guard lock(m_lock);
    if (!m_bReady)
        ReadSettings();
    if (nCategory & m_nCategories)
    {
        // One write a line: other processes append to the same file.
        const std::string entry = GetTimeText() + " [" + std::to_string(nCategory) + "] " + ToUTF8(line) + "\n";
        [[maybe_unused]] const ssize_t nWritten = write(m_nFile, entry.data(), entry.size());
    }
    // An output may remove itself or others.
    const std::vector<ILogManagerCustomOutput*> outputs = m_apOutputs;
    // The copy keeps the loop valid while outputs change the list; the search in the list itself
    // passes over those removed meanwhile.
    for (ILogManagerCustomOutput* pOutput : outputs)
        if (std::find(m_apOutputs.begin(), m_apOutputs.end(), pOutput) != m_apOutputs.end())
            pOutput->Output(nCategory, line.c_str(), static_cast<int>(line.size()));
}

void LogManager::ReadSettings()
{
    const char* pCategories = std::getenv("VELMORA_LOG");
    // Base 0 takes "16" as well as "0x10"; -1 sets every bit and so writes each category.
    m_nCategories = uint32_t(pCategories ? std::strtol(pCategories, nullptr, 0) : GetSetting<int>("Categories", -1));
    const std::string file = GetSetting<std::string>("File", {});
    m_nFile = file.empty() ? -1 : open(ToPath(ToWide(file)).c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0644);
    if (m_nFile < 0)
        m_nFile = STDERR_FILENO;
    m_bReady = true;
    UpdateWanted();
}

void LogManager::UpdateWanted()
{
    // Outputs get lines of every category, so a single one opens the filter fully.
    m_nWanted = m_bReady && m_apOutputs.empty() ? m_nCategories : ~0u;
}

void LogManager::Reset()
{
    std::lock_guard lock(m_lock);
    // Descriptors up to standard error are not the log's own to close.
    if (m_nFile > STDERR_FILENO)
        close(m_nFile);
    m_nFile = -1;
    m_bReady = false;
    // Opens the filter again, or a mask of 0 would keep out the very line that has to read the
    // settings anew.
    UpdateWanted();
}

// An output added twice gets each line twice, and RemoveOutput takes out both entries.
void LogManager::AddOutput(ILogManagerCustomOutput* pOutput)
{
    std::lock_guard lock(m_lock);
    m_apOutputs.push_back(pOutput);
    UpdateWanted();
}

void LogManager::RemoveOutput(ILogManagerCustomOutput* pOutput)
{
    std::lock_guard lock(m_lock);
    std::erase(m_apOutputs, pOutput);
    UpdateWanted();
}
