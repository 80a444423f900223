#pragma once

#include "KxCoreLib/system/KxTimer.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/IKxLogManager.h"
#include "interfaces/KxFormatArg.h"

#include <utility>

// Log lines go to the tools library's log manager and nowhere without it. A category is a bit: 1 general, 64 the audio
// output and its dialog, 2048 deleted files. The function is written Class::Method.
namespace KxLog
{
void Write(uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat, KxFormatArg** ppArgs, int nArgs);
void WriteA(uint32_t nCategory, const wchar_t* pFunction, const char* pFormat, KxFormatArg** ppArgs, int nArgs);

// Arguments as the log manager takes them; those that are not given have no kind.
template <size_t COUNT>
class Args
{
public:
    template <class... ARGS>
    explicit Args(const ARGS&... args) : m_aArgs{KxFormatArg(args)...}
    {
        static_assert(sizeof...(ARGS) <= COUNT);
        for (size_t n = 0; n < COUNT; n++)
            m_apArgs[n] = &m_aArgs[n];
    }
    operator KxFormatArg**() { return m_apArgs; }

private:
    KxFormatArg m_aArgs[COUNT];
    KxFormatArg* m_apArgs[COUNT];
};
}   // namespace KxLog

// One line, formatted from up to 20 arguments.
template <class... ARGS>
void LogFormat(uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat, const ARGS&... args)
{
    KxLog::Write(nCategory, pFunction, pFormat, KxLog::Args<20>(args...), 20);
}

template <class... ARGS>
void LogFormatIf(bool bCondition, uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat,
                 const ARGS&... args)
{
    if (bCondition)
        LogFormat(nCategory, pFunction, pFormat, args...);
}

// Logs under one function's name for as long as it runs. When enabled, it also writes a line at the start and one with
// the duration at the end. Belongs to the thread that made it.
class KxLogScope
{
public:
    KxLogScope(uint32_t nCategory, const wchar_t* pFunction, bool bEnabled);
    KxLogScope(uint32_t nCategory, const char* pFunction, bool bEnabled);
    ~KxLogScope();
    KxLogScope(const KxLogScope&) = delete;
    KxLogScope& operator=(const KxLogScope&) = delete;

    void Log(const wchar_t* pText) { KxLog::Write(m_nCategory, m_function, pText, nullptr, 0); }
    void LogA(const char* pText) { KxLog::WriteA(m_nCategory, m_function, pText, nullptr, 0); }

    // Up to 4 arguments; the longer names take up to 20.
    template <class... ARGS>
    void LogFormat(const wchar_t* pFormat, const ARGS&... args)
    {
        KxLog::Write(m_nCategory, m_function, pFormat, KxLog::Args<4>(args...), 4);
    }
    template <class... ARGS>
    void LogFormatEx(const wchar_t* pFormat, const ARGS&... args)
    {
        KxLog::Write(m_nCategory, m_function, pFormat, KxLog::Args<20>(args...), 20);
    }
    template <class... ARGS>
    void LogFormatA(const char* pFormat, const ARGS&... args)
    {
        KxLog::WriteA(m_nCategory, m_function, pFormat, KxLog::Args<4>(args...), 4);
    }
    template <class... ARGS>
    void LogFormatExA(const char* pFormat, const ARGS&... args)
    {
        KxLog::WriteA(m_nCategory, m_function, pFormat, KxLog::Args<20>(args...), 20);
    }
    template <class... ARGS>
    void LogFormatIf(bool bCondition, const wchar_t* pFormat, const ARGS&... args)
    {
        if (bCondition)
            LogFormatEx(pFormat, args...);
    }

    void SetResult(int nResult) { m_nResult = nResult; }
    int GetElapsedMs() { return int(m_timer.GetElapsedMs()); }

    // Lines of at least 8 bytes; with bShowCharacters printable ones appear as themselves.
    void LogHexDump(const uint8_t* pBytes, int64_t nSize, int nIndent, int nBytesPerLine, bool bShowCharacters);

private:
    static constexpr int NO_RESULT = int(0x8A33F231);

    uint32_t m_nCategory;
    KxString m_function;
    bool m_bEnabled;
    KxTimer m_timer;
    int m_nResult = NO_RESULT;
};

// Keeps the logged lines of some categories while it lives. Lines arrive on the threads that log them, without a lock:
// read the lines when no more can come.
class CLogToStringItem : public ILogManagerCustomOutput
{
public:
    explicit CLogToStringItem(uint32_t nCategories);
    ~CLogToStringItem() override;

    void Output(uint32_t nCategory, const wchar_t* pText, int nLength) override;
    const KxStringArray& GetLines() const { return m_lines; }

private:
    uint32_t m_nCategories;
    KxStringArray m_lines;
};
