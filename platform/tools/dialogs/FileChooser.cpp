/*
 * Runs a file dialog of the desktop as a child process and returns the path that it prints.
 * ChoosePath converts its arguments, tries zenity and turns to kdialog only when zenity can't be
 * started. Run joins the child to a pipe and collects its output, while WaitForOutput keeps this
 * thread's event queue going. Cancelling and failing both come out as an empty path.
 */
#include "platform/tools/dialogs/FileChooser.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxNativeEvent.h"
#include "platform/text/Utf8.h"
#include "platform/tools/ProcessRecord.h"
#include "platform/tools/Tools.h"
#include "platform/tools/dialogs/QuietWindow.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

static std::string GetText(const wchar_t* pText)
{
    return pText ? ToPath(pText) : std::string();
}

using Words = std::vector<std::string>;

static Words Split(const std::string& text, char chSeparator)
{
    // Empty text gives no words, and a separator at the very end adds no empty one.
    Words words;
    std::istringstream stream(text);
    for (std::string word; std::getline(stream, word, chSeparator);)
        words.push_back(word);
    return words;
}

// "Sound|*.wav;*.flac|All files|*" as "Sound | *.wav *.flac" and "All files | *", and "*.wav;*.flac" as "*.wav *.flac".
static Words GetFilters(const wchar_t* pPatterns)
{
    std::string text = GetText(pPatterns);
    std::replace(text.begin(), text.end(), ';', ' ');
    const Words parts = Split(text, '|');
    // Without a '|' there are no names, so the patterns alone form the one filter, or none if the
    // text is empty.
    if (parts.size() < 2)
        return parts;
    Words filters;
    // A name left over without patterns is dropped.
    for (size_t n = 0; n + 1 < parts.size(); n += 2)
        filters.push_back(parts[n] + " | " + parts[n + 1]);
    return filters;
}

static Words GetZenity(Choose what, unsigned long nOwner, const std::string& title, const std::string& start,
                       const Words& filters)
{
    // Option and value share one word, so a title that begins with a dash isn't taken for an
    // option.
    Words words = {"zenity", "--file-selection", "--title=" + title, "--filename=" + start};
    if (what == Choose::Folder)
        words.push_back("--directory");
    else
        for (const std::string& filter : filters)
            words.push_back("--file-filter=" + filter);
    if (nOwner)
        words.push_back("--attach=" + std::to_string(nOwner));
    return words;
}

static Words GetKDialog(Choose what, unsigned long nOwner, const std::string& title, const std::string& start,
                        const Words& filters)
{
    Words words = {"kdialog", "--title", title};
    if (nOwner)
        words.insert(words.end(), {"--attach", std::to_string(nOwner)});
    words.push_back(what == Choose::Folder ? "--getexistingdirectory" : "--getopenfilename");
    // The filter is recognised by its place after the start path, so a path must be there even
    // when none was given.
    words.push_back(start.empty() ? "." : start);
    if (what == Choose::File && !filters.empty())   // the patterns alone
    {
        // In "Sound | *.wav *.flac" the mark is found at 6, so the patterns begin at 8. Only the
        // first filter is used.
        const size_t nNameEnd = filters[0].find("| ");
        words.push_back(filters[0].substr(nNameEnd == std::string::npos ? 0 : nNameEnd + 2));
    }
    return words;
}

// No shell sees the words. The program inherits standard output, which is the given file, and nothing else.
static pid_t Start(const Words& words, int nOutput)
{
    // These pointers borrow from the words, which must stay unchanged until the spawn has
    // returned.
    std::vector<char*> arguments;
    for (const std::string& word : words)
        arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // Must come before the closing of everything from 3 up, which would take the pipe's end with
    // it.
    posix_spawn_file_actions_adddup2(&files, nOutput, STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    pid_t nProcess = -1;
    // The error is the return value; errno isn't the place to look.
    const int nError = posix_spawnp(&nProcess, arguments[0], &files, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return nError == 0 ? nProcess : -1;
}

// Meanwhile every window lives on, if this thread runs them.
static void WaitForOutput(int nFile)
{
    IKxDisplayService* pDisplay = Tools::Get().GetDisplayService(true);
    pollfd file = {nFile, POLLIN, 0};
    KxNativeEvent event;
    // Looks for output without waiting and handles one event at a time. Where no queue can do
    // that, it blocks until there is output. The end of the pipe also ends the wait.
    while (poll(&file, 1, 0) == 0)
        if (IKxEventQueue* pQueue = pDisplay ? pDisplay->GetEventQueue(true) : nullptr;
            !pQueue || !pQueue->ProcessEvent(&event))
            poll(&file, 1, -1);
}

static std::string ReadAll(int nFile)
{
    std::string output;
    char piece[4096];
    for (;;)
    {
        WaitForOutput(nFile);
        // A count of 0 means that every writing end is closed; only an interrupted read is tried
        // again.
        const ssize_t nCount = read(nFile, piece, sizeof(piece));
        if (nCount > 0)
            output.append(piece, size_t(nCount));
        else if (nCount == 0 || errno != EINTR)
            return output;
    }
}

// False when the program is missing.
static bool Run(const Words& words, std::string& output)
{
    int ends[2];
    // Close-on-exec keeps programs started elsewhere from inheriting the writing end, which would
    // delay the end of the output.
    if (pipe2(ends, O_CLOEXEC) != 0)
        return false;
    const pid_t nProcess = Start(words, ends[1]);
    // Our own copy has to go before reading, or ReadAll would never see the end.
    close(ends[1]);
    // Reads everything before waiting for the exit, since a child that blocks on a full pipe would
    // never finish.
    output = nProcess > 0 ? ReadAll(ends[0]) : std::string();
    close(ends[0]);
    int nStatus = 0;
    while (nProcess > 0 && waitpid(nProcess, &nStatus, 0) < 0 && errno == EINTR)
        ;
    // A failing status discards the output but still returns true, so that cancelling the first
    // dialog doesn't open the second.
    if (nStatus != 0)
        output.clear();
    return nProcess > 0;
}

std::wstring ChoosePath(Choose what, unsigned long nOwner, const wchar_t* pTitle, const wchar_t* pStart,
                        const wchar_t* pPatterns)
{
    const std::string title = GetText(pTitle);
    const std::string start = GetText(pStart);
    const Words filters = GetFilters(pPatterns);
    const QuietWindow quiet(IsMainThread() ? nOwner : 0);   // a second click opens no second one
    std::string output;
    if (!Run(GetZenity(what, nOwner, title, start, filters), output))
        Run(GetKDialog(what, nOwner, title, start, filters), output);
    // Removes just the one line end that the program adds; a newline within the name stays.
    if (output.ends_with('\n'))
        output.pop_back();
    return PathToWide(output);
}
