/*
 * Starts real programs such as printf, sh and python3 and checks how arguments reach them and how
 * their output and result come back. Blocking calls append the output to the string of the caller
 * and report the raw wait status; calls that do not block report the process id instead. The test
 * for detached programs relies on a later call to collect the ended child, so the order of its
 * steps matters.
 */
#include "KxCoreLib/system/KxRunProgram.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <set>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
KxStringArray MakeArray(std::initializer_list<const wchar_t*> texts)
{
    KxStringArray array;
    for (const wchar_t* pText : texts)
        array.Add(pText);
    return array;
}

TEST(RunProgramTest, HandsOverArgumentsAndReadsTheOutput)
{
    int nResult = 0;
    KxString output(L"before ");
    // printf repeats its format for each further argument, so the brackets show where each begins
    // and ends. $HOME and the quote must arrive untouched and the empty argument must not get
    // lost.
    const KxStringArray arguments = MakeArray({L"<%s>", L"a b", L"it's $HOME;", L"", L"ü"});
    EXPECT_TRUE(RunProgram(L"printf", &arguments, true, &nResult, &output));
    EXPECT_STREQ(output, L"before <a b><it's $HOME;><><ü>");
    EXPECT_EQ(nResult, 0);

    // A character that would lie on the border of any reads of an even size.
    output.Empty();
    // The x takes one byte and each é two, so each é starts at an odd offset. A read that ends at
    // an even offset cuts one in half, and the halves must be joined before decoding: 1 + 40000
    // characters.
    EXPECT_TRUE(RunProgramCommandLine(L"python3", L"-c 'print(\"x\" + \"é\" * 40000, end=\"\")'", nullptr, &output));
    EXPECT_EQ(output.GetLength(), 40001);
    EXPECT_EQ(output.Remove(L'é'), 40000);

    EXPECT_FALSE(RunProgramCommandLine(L"sh", L"-c \"exit 3\"", &nResult, &output));
    // The wait status holds the exit code in its second byte, so exit 3 gives 768.
    EXPECT_EQ(nResult, 3 << 8);
    for (const bool bBlocking : {false, true})
        for (const wchar_t* pMissing : {L"", L"/no/such program"})
        {
            EXPECT_FALSE(RunProgram(pMissing, nullptr, bBlocking, &nResult));
            EXPECT_EQ(nResult, -1);
        }
}

TEST(RunProgramTest, SplitsWordsAsAShellDoes)
{
    // python3 splits the same texts; it and printf write each word on a line of its own.
    const KxStringArray lines = MakeArray({L"a  b\tc", L"'a b'\"c d\"e", L"\"a\\\"b\\c\" 'x\\' \\'y", L"'' \"\" z",
                                           L"a\\ b \"$x\" *", L"it'\\''s 'it'\\''s'"});
    KxStringArray arguments =
        MakeArray({L"-c", L"import shlex, sys\nfor line in sys.argv[1:]: print(*shlex.split(line), 'end', sep='\\n')"});
    KxString expected, found;
    for (const KxString& line : lines)
    {
        arguments.Add(line);
        // The output is added to found, so the loop gathers the lines that python3 later writes in
        // a single run. The word end closes each group, so a word that slips into the next group
        // is noticed.
        ASSERT_TRUE(RunProgramCommandLine(L"printf", L"'%s\\n' " + line + L" end", nullptr, &found));
    }
    ASSERT_TRUE(RunProgram(L"python3", &arguments, true, nullptr, &expected));
    EXPECT_STREQ(found, expected);
}

TEST(RunProgramTest, DetachedProgramsGetNoFilesAndLeaveNoZombie)
{
    const std::filesystem::path file = std::filesystem::temp_directory_path() / ("velmora-" + std::to_string(getpid()));
    constexpr int INHERITED = 77;
    dup2(STDOUT_FILENO, INHERITED);   // without close-on-exec, as a host may have left it
    // The argument after the script becomes $0, here the file that receives the list of open
    // descriptors.
    const KxStringArray arguments = MakeArray({L"-c", L"ls /proc/$$/fd > \"$0\"", file.wstring().c_str()});
    int nProcess = 0;
    ASSERT_TRUE(RunProgram(L"sh", &arguments, false, &nProcess));
    siginfo_t info;
    // Waits for the end, so that the file is complete, but WNOWAIT leaves the child uncollected.
    // That gives the next RunProgram call a zombie to collect.
    ASSERT_EQ(waitid(P_PID, id_t(nProcess), &info, WEXITED | WNOWAIT), 0);
    close(INHERITED);
    std::set<int> files;
    std::ifstream stream(file);
    for (int nFile; stream >> nFile;)
        files.insert(nFile);
    std::filesystem::remove(file);
    EXPECT_TRUE(files.contains(STDOUT_FILENO));
    EXPECT_FALSE(files.contains(INHERITED));

    RunProgram(L"true", nullptr, true);
    // Signal 0 merely asks whether the process exists, and a zombie still does.
    EXPECT_EQ(kill(nProcess, 0), -1) << "still a zombie after the next call";
}

TEST(RunProgramTest, SplitsACommandLineIntoProgramAndArguments)
{
    // The quotes around the program and the blanks after it are dropped. A quote that is never
    // closed takes the whole rest as the program and leaves no arguments.
    struct
    {
        const wchar_t* m_pLine;
        const wchar_t* m_pProgram;
        const wchar_t* m_pArguments;
    } const aCases[] = {{L"\"my tool\"  -x", L"my tool", L"-x"},
                        {L"prog -a -b", L"prog", L"-a -b"},
                        {L"\"never closed -x", L"never closed -x", L""},
                        {L"prog", L"prog", L""}};
    for (const auto& test : aCases)
    {
        KxString program, arguments;
        EXPECT_TRUE(SplitCommandLine(test.m_pLine, program, arguments));
        EXPECT_STREQ(program, test.m_pProgram);
        EXPECT_STREQ(arguments, test.m_pArguments);
    }
}
}   // namespace
