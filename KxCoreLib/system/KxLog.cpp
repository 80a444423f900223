/*
 * Passes log lines on to the log manager, which is fetched for each line, so a line is dropped
 * while there is none. KxLogScope adds a function name and a duration to its lines.
 * CLogToStringItem works from the other end: it registers as an output of the manager and collects
 * what arrives.
 */
#include "KxCoreLib/system/KxLog.h"

#include "KxCoreLib/system/KxTools.h"

#include <algorithm>

void KxLog::Write(uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat, KxFormatArg** ppArgs, int nArgs)
{
    if (IKxLogManager* pManager = KxTools::GetLogManager(false))
        pManager->Log(nCategory, pFunction, pFormat, ppArgs, nArgs);
}

void KxLog::WriteA(uint32_t nCategory, const wchar_t* pFunction, const char* pFormat, KxFormatArg** ppArgs, int nArgs)
{
    if (IKxLogManager* pManager = KxTools::GetLogManager(false))
        pManager->LogA(nCategory, pFunction, pFormat, ppArgs, nArgs);
}

KxLogScope::KxLogScope(uint32_t nCategory, const wchar_t* pFunction, bool bEnabled)
    : m_nCategory(nCategory), m_function(pFunction), m_bEnabled(bEnabled)
{
    // The timer is a member and was made before this body, so the duration includes writing this
    // line.
    if (m_bEnabled)
        LogA("Start");
}

KxLogScope::KxLogScope(uint32_t nCategory, const char* pFunction, bool bEnabled)
    : m_nCategory(nCategory), m_bEnabled(bEnabled)
{
    m_function.SetNarrow(pFunction);
    if (m_bEnabled)
        LogA("Start");
}

KxLogScope::~KxLogScope()
{
    if (!m_bEnabled)
        return;
    const int64_t nMs = int64_t(m_timer.GetElapsedMs());
    // NO_RESULT marks that SetResult was not called; a result of just that value would be left out
    // too.
    if (m_nResult == NO_RESULT)
        LogFormatA("Finish (%d ms)", nMs);
    else
        LogFormatA("Finish (result: %d) (%d ms)", m_nResult, nMs);
}

// Writes even when the scope is not enabled, as that governs only the start and finish lines.
void KxLogScope::LogHexDump(const uint8_t* pBytes, int64_t nSize, int nIndent, int nBytesPerLine, bool bShowCharacters)
{
    static constexpr wchar_t DIGITS[] = L"0123456789abcdef";
    nBytesPerLine = std::max(nBytesPerLine, 8);
    KxString prefix;
    prefix.PrependChars(L' ', std::max(nIndent, 0));
    KxString line = prefix;
    for (int64_t i = 0; i < nSize; i++)
    {
        const uint8_t n = pBytes[i];
        const bool bPrintable = bShowCharacters && n >= 32 && n <= 126;
        const wchar_t aHex[] = {L'0', L'x', DIGITS[n >> 4], DIGITS[n & 15], L' '};
        // Padded to the five characters of a hex byte, so the columns stay in line: 0x41 gives "A"
        // and four blanks, 0x0a gives "0x0a ".
        const wchar_t aCharacter[] = {wchar_t(n), L' ', L' ', L' ', L' '};
        line.Append(bPrintable ? aCharacter : aHex, 5);
        // With 8 bytes a line, index 7 completes the first; 10 bytes make a line of 8 and one of
        // 2.
        if (i % nBytesPerLine != nBytesPerLine - 1)
            continue;
        Log(line);
        line = prefix;
    }
    // Writes the unfinished last line. After a full line, or with no bytes, only the prefix is
    // left and nothing is written.
    if (line != prefix)
        Log(line);
}

CLogToStringItem::CLogToStringItem(uint32_t nCategories) : m_nCategories(nCategories)
{
    // Last step, since lines may arrive as soon as it is registered. Without a manager at this
    // moment it collects nothing later either.
    if (IKxLogManager* pManager = KxTools::GetLogManager(false))
        pManager->AddOutput(this);
}

CLogToStringItem::~CLogToStringItem()
{
    if (IKxLogManager* pManager = KxTools::GetLogManager(false))
        pManager->RemoveOutput(this);
}

void CLogToStringItem::Output(uint32_t nCategory, const wchar_t* pText, int nLength)
{
    // One common bit is enough: a mask of 65 takes categories 1 and 64.
    if (!(nCategory & m_nCategories))
        return;
    KxString line;
    line.SetChars(pText, nLength);
    m_lines.Add(line);
}
