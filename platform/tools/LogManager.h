#pragma once

#include "interfaces/IKxLogManager.h"

#include <atomic>
#include <mutex>
#include <string>
#include <vector>

// Writes each line with its time and category to the file that the setting "Log" / "File" names, else to standard
// error. "Log" / "Categories" is the mask of the categories that are written; the environment variable VELMORA_LOG goes
// before it. Registered outputs get every line. Any thread may log, also out of an output.
class LogManager final : public IKxLogManager
{
public:
    void Log(uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat, KxFormatArg** ppArgs,
             int nArgs) override;
    void LogA(uint32_t nCategory, const wchar_t* pFunction, const char* pFormat, KxFormatArg** ppArgs,
              int nArgs) override;
    void AddOutput(ILogManagerCustomOutput* pOutput) override;
    void RemoveOutput(ILogManagerCustomOutput* pOutput) override;

    // The next line reads the settings again.
    void Reset();

private:
    void ReadSettings();
    void Write(uint32_t nCategory, const std::wstring& line);
    void UpdateWanted();

    // Held while outputs are called, so that none is called once it was removed.
    std::recursive_mutex m_lock;
    std::vector<ILogManagerCustomOutput*> m_apOutputs;   // m_lock
    bool m_bReady = false;                               // m_lock
    uint32_t m_nCategories = 0;                          // m_lock
    int m_nFile = -1;                                    // m_lock
    // Read without the lock: lines of other categories cost nothing. Every one until the settings are known.
    std::atomic<uint32_t> m_nWanted{~0u};
};
