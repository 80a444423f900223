#include "KxCoreLib/system/KxRunProgram.h"

#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "KxCoreLib/text/KxOwnedPtr.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <memory>
#include <mutex>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
// Splits as a shell does without expanding anything: blanks separate, quotes and backslashes protect.
void SplitIntoShellWords(const KxString& strText, KxStringArray& words)
{
    KxString strWord;
    bool bInWord = false;
    wchar_t chQuote = 0;
    for (const wchar_t* p = strText; *p; ++p)
    {
        const bool bBlank = *p == L' ' || *p == L'\t' || *p == L'\n';
        if (bBlank && !chQuote)
        {
            if (bInWord)
                words.Add(strWord);
            strWord.Empty();
            bInWord = false;
            continue;
        }
        bInWord = true;
        const bool bEscapes = chQuote ? chQuote == L'"' && p[1] && wcschr(L"\"\\$`", p[1]) : p[1] != 0;
        if (*p == L'\\' && bEscapes)
            strWord.AppendChar(*++p);
        else if (*p == chQuote)
            chQuote = 0;
        else if (!chQuote && (*p == L'\'' || *p == L'"'))
            chQuote = *p;
        else
            strWord.AppendChar(*p);
    }
    if (bInWord)
        words.Add(strWord);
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

// The process id, or -1. The program's standard output goes to nOutput when that is a file.
pid_t Spawn(const KxStringArray& words, int nOutput)
{
    KxOwnedPtrArray<KxStringUTF8> texts;
    for (const KxString& strWord : words)
        texts.Add(new KxStringUTF8(strWord));
    const KxString strName = words[0].Right(words[0].GetLength() - 1 - words[0].ReverseFindChar(L'/'));
    const KxStringUTF8 name(strName);
    const auto ppArguments = std::make_unique<char*[]>(size_t(texts.GetCount()) + 1);
    for (int i = 0; i < texts.GetCount(); ++i)
        ppArguments[i] = const_cast<char*>(i ? texts[i]->GetText() : name.GetText());

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    if (nOutput >= 0)
        posix_spawn_file_actions_adddup2(&files, nOutput, STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);

    // The signals that this thread blocks and the host ignores are no business of the program.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t signals;
    sigemptyset(&signals);
    posix_spawnattr_setsigmask(&attributes, &signals);
    sigaddset(&signals, SIGPIPE);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);

    pid_t nProcess;
    const int nError = posix_spawnp(&nProcess, texts[0]->GetText(), &files, &attributes, ppArguments.get(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return nError == 0 ? nProcess : -1;
}

int WaitForProgram(pid_t nProcess)
{
    int nStatus;
    while (waitpid(nProcess, &nStatus, 0) < 0)
        if (errno != EINTR)
            return -1;
    return nStatus;
}

// Everything up to the end, decoded at once: a character may stand on the border of two reads.
KxString ReadAll(int nFile)
{
    constexpr int PIECE = 4096;
    KxBuffer output;
    while (uint8_t* pPiece = output.Extend(PIECE, false, output.GetSize(), false))
    {
        const ssize_t nRead = read(nFile, pPiece, PIECE);
        if (nRead == 0 || (nRead < 0 && errno != EINTR))
            break;
        if (nRead > 0)
            output.Extend(nRead, false, 0, true);
    }
    return output.ToString(0, output.GetSize(), true);
}

// The raw wait status, or -1.
int RunAndRead(const KxStringArray& words, KxString& strOutput)
{
    int aPipe[2];
    if (pipe2(aPipe, O_CLOEXEC) != 0)
        return -1;
    const pid_t nProcess = Spawn(words, aPipe[1]);
    close(aPipe[1]);
    if (nProcess > 0)
        strOutput = ReadAll(aPipe[0]);
    close(aPipe[0]);
    return nProcess > 0 ? WaitForProgram(nProcess) : -1;
}

void AddWords(const KxString& strText, bool bLiteral, KxStringArray& words)
{
    if (bLiteral)
        words.Add(strText);
    else
        SplitIntoShellWords(strText, words);
}
}   // namespace

bool RunProgram(const KxString& strProgram, const KxStringArray* pArguments, bool bBlocking, int* pResult,
                KxString* pOutput, bool bLiteralArguments, bool bLiteralProgram)
{
    KxLogScope log(1, L"RunProgram", true);
    int nUnused;
    int& nResult = pResult ? *pResult : nUnused;
    nResult = -1;
    GetDetachedPrograms().ClearEnded();

    KxStringArray words;
    AddWords(strProgram, bLiteralProgram || !bBlocking, words);
    for (int i = 0; pArguments && i < pArguments->GetCount(); ++i)
        AddWords((*pArguments)[i], bLiteralArguments || !bBlocking, words);
    if (strProgram.IsEmpty() || words.IsEmpty())
        return false;

    if (bBlocking)
    {
        log.LogFormat(L"Running blocking command via popen: %s", words.Join(L" "));
        KxString strOutput;
        nResult = RunAndRead(words, strOutput);
        if (pOutput)
            *pOutput += strOutput;
        return nResult == 0;
    }
    log.LogFormat(L"Running non-blocking command: %s / Parameters: %s", strProgram,
                  pArguments ? pArguments->Join(L" ") : KxString());
    nResult = Spawn(words, -1);
    if (nResult < 0)
    {
        log.Log(L"Failed to fork!");
        return false;
    }
    GetDetachedPrograms().Add(nResult);
    return true;
}

bool RunProgramCommandLine(const KxString& strProgram, const KxString& strCommandLine, int* pResult, KxString* pOutput)
{
    KxStringArray arguments;
    arguments.Add(strCommandLine);
    return RunProgram(strProgram, &arguments, true, pResult, pOutput, false, false);
}

bool OpenDocument(const KxString& strApplication, const KxString& strDocument, int* pResult)
{
    KxStringArray words;
    words.Add(strApplication.IsEmpty() ? KxString(L"xdg-open") : strApplication);
    words.Add(strDocument);
    const pid_t nProcess = Spawn(words, -1);
    int nResult = nProcess > 0 ? 0 : -1;
    // The desktop's opener ends at once and tells whether it found a program; an application stays.
    if (nProcess > 0 && strApplication.IsEmpty())
        nResult = WaitForProgram(nProcess);
    else if (nProcess > 0)
        GetDetachedPrograms().Add(nProcess);
    if (pResult)
        *pResult = nResult;
    return nResult == 0;
}

bool SplitCommandLine(const KxString& strCommandLine, KxString& strProgram, KxString& strArguments)
{
    const KxString strLine = strCommandLine;   // may be one of the results
    const bool bQuoted = strLine.StartsWithChar(L'"', false);
    const int nStart = bQuoted ? 1 : 0;
    const int nEnd = strLine.FindChar(bQuoted ? L'"' : L' ', nStart);
    strProgram = nEnd < 0 ? strLine.MidToEnd(nStart) : strLine.MidRange(nStart, nEnd);
    strArguments = nEnd < 0 ? KxString() : strLine.MidToEnd(nEnd + 1);
    if (bQuoted)
        strArguments.TrimLeftChar(L' ');
    return true;
}

bool RunProgramFolderTool(const KxString& /*strArgument*/, bool /*bBlocking*/)
{
    return false;
}
