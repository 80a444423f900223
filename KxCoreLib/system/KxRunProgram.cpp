#include "KxCoreLib/system/KxRunProgram.h"

#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxSpawn.h"

#include <chrono>
#include <mutex>
#include <sys/wait.h>

namespace
{
constexpr std::chrono::seconds OPENER_TIME{2};

// Splits as a shell does without expanding anything: blanks separate, quotes and backslashes protect.
void SplitIntoShellWords(const KxString& text, KxStringArray& words)
{
    KxString word;
    bool bInWord = false;
    wchar_t chQuote = 0;
    for (const wchar_t* p = text; *p; p++)
    {
        const bool bBlank = *p == L' ' || *p == L'\t' || *p == L'\n';
        if (bBlank && !chQuote)
        {
            if (bInWord)
                words.Add(word);
            word.Empty();
            bInWord = false;
            continue;
        }
        bInWord = true;
        const bool bEscapes = chQuote ? chQuote == L'"' && p[1] && wcschr(L"\"\\$`", p[1]) : p[1] != 0;
        if (*p == L'\\' && bEscapes)
            word.AppendChar(*++p);
        else if (*p == chQuote)
            chQuote = 0;
        else if (!chQuote && (*p == L'\'' || *p == L'"'))
            chQuote = *p;
        else
            word.AppendChar(*p);
    }
    if (bInWord)
        words.Add(word);
}

// Detached programs end when they like; their entries are cleared away by later calls.
class DetachedPrograms
{
public:
    void Add(pid_t nProcess)
    {
        std::lock_guard lock(m_mutex);
        m_processes.Add(nProcess);
    }
    void ClearEnded()
    {
        std::lock_guard lock(m_mutex);
        for (int i = m_processes.GetCount() - 1; i >= 0; --i)
            if (waitpid(m_processes[i], nullptr, WNOHANG) != 0)
                m_processes.RemoveAt(i);
    }

private:
    std::mutex m_mutex;
    KxNumberArray<pid_t> m_processes;   // m_mutex
};

DetachedPrograms& GetDetachedPrograms()
{
    static DetachedPrograms& programs = *new DetachedPrograms;   // may be asked while the process ends
    return programs;
}

// Words may be names of files, which need not be valid UTF-8.
std::vector<std::string> ToBytes(const KxStringArray& words)
{
    std::vector<std::string> bytes;
    for (const KxString& word : words)
        bytes.push_back(KxNativePath(word).GetBytes());
    return bytes;
}

void AddWords(const KxString& text, bool bLiteral, KxStringArray& words)
{
    if (bLiteral)
        words.Add(text);
    else
        SplitIntoShellWords(text, words);
}
}   // namespace

bool RunProgram(const KxString& program, const KxStringArray* pArguments, bool bBlocking, int* pResult,
                KxString* pOutput, bool bLiteralArguments, bool bLiteralProgram)
{
    KxLogScope log(1, L"RunProgram", true);
    int nUnused;
    int& nResult = pResult ? *pResult : nUnused;
    nResult = -1;
    GetDetachedPrograms().ClearEnded();

    KxStringArray words;
    AddWords(program, bLiteralProgram || !bBlocking, words);
    for (int i = 0; pArguments && i < pArguments->GetCount(); i++)
        AddWords((*pArguments)[i], bLiteralArguments || !bBlocking, words);
    if (program.IsEmpty() || words.IsEmpty())
        return false;

    if (bBlocking)
    {
        log.LogFormat(L"Running blocking command via popen: %s", words.Join(L" "));
        std::string output;
        nResult = SpawnAndRead(ToBytes(words), output);
        if (pOutput)
        {
            KxString text;
            text.SetUTF8WithLength(output.data(), int(output.size()));
            *pOutput += text;
        }
        return nResult == 0;
    }
    log.LogFormat(L"Running non-blocking command: %s / Parameters: %s", program,
                  pArguments ? pArguments->Join(L" ") : KxString());
    nResult = SpawnProgram(ToBytes(words));
    if (nResult < 0)
    {
        log.Log(L"Failed to fork!");
        return false;
    }
    GetDetachedPrograms().Add(nResult);
    return true;
}

bool RunProgramCommandLine(const KxString& program, const KxString& commandLine, int* pResult, KxString* pOutput)
{
    KxStringArray arguments;
    arguments.Add(commandLine);
    return RunProgram(program, &arguments, true, pResult, pOutput, false, false);
}

bool OpenDocument(const KxString& application, const KxString& document, int* pResult)
{
    GetDetachedPrograms().ClearEnded();
    KxStringArray words;
    words.Add(application.IsEmpty() ? KxString(L"xdg-open") : application);
    words.Add(document);
    const pid_t nProcess = SpawnProgram(ToBytes(words));
    int nResult = nProcess > 0 ? 0 : -1;
    // The opener tells at once when it found no program. Without a desktop it stays as long as the one it found.
    const bool bEnded = nProcess > 0 && application.IsEmpty() && WaitForProgram(nProcess, OPENER_TIME, nResult);
    if (nProcess > 0 && !bEnded)
        GetDetachedPrograms().Add(nProcess);
    if (pResult)
        *pResult = nResult;
    return nResult == 0;
}

bool SplitCommandLine(const KxString& commandLine, KxString& program, KxString& arguments)
{
    const KxString line = commandLine;   // may be one of the results
    const bool bQuoted = line.StartsWithChar(L'"', false);
    const int nStart = bQuoted ? 1 : 0;
    const int nEnd = line.FindChar(bQuoted ? L'"' : L' ', nStart);
    program = nEnd < 0 ? line.MidToEnd(nStart) : line.MidRange(nStart, nEnd);
    arguments = nEnd < 0 ? KxString() : line.MidToEnd(nEnd + 1);
    if (bQuoted)
        arguments.TrimLeftChar(L' ');
    return true;
}

bool RunProgramFolderTool(const KxString& /*argument*/, bool /*bBlocking*/)
{
    return false;
}
