#pragma once

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <stdexcept>
#include <string>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// Waits for a condition with a limit; answers whether it came true. The condition may run the event queue itself.
template <typename T>
bool WaitFor(T condition, std::chrono::milliseconds limit = std::chrono::seconds(10))
{
    const auto end = std::chrono::steady_clock::now() + limit;
    while (!condition())
    {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return true;
}

// An X server with a window manager, for one test alone and ended with it. DISPLAY names it as long as it lives: make
// it before the tools library is attached.
class TestScreen
{
public:
    explicit TestScreen(int nDpi = 96)
    {
        int ready[2];
        if (pipe(ready) != 0)
            throw std::runtime_error("no pipe");
        fcntl(ready[0], F_SETFD, FD_CLOEXEC);
        // Requests of at most 1 MB: a clipboard text of a few MB goes in pieces.
        m_nServer = Start("Xvfb", "-displayfd", std::to_string(ready[1]), "-screen", "0", "1280x1000x24", "-noreset",
                          "-nolisten", "tcp", "-maxbigreqsize", "1");
        close(ready[1]);
        std::string number;
        for (char c = 0; read(ready[0], &c, 1) == 1 && c != '\n';)
            number += c;
        close(ready[0]);
        if (number.empty())
            throw std::runtime_error("Xvfb did not start");
        m_name = ":" + number;
        if (const char* const pPrevious = getenv("DISPLAY"))
            m_previous = pPrevious;
        setenv("DISPLAY", m_name.c_str(), 1);
        if (nDpi != 96)
            Run("xprop -root -f RESOURCE_MANAGER 8s -set RESOURCE_MANAGER 'Xft.dpi: " + std::to_string(nDpi) + "'");
        // Windows that are mapped before openbox runs its loop get no focus.
        m_nManager = Start("openbox", "--startup", "xprop -root -f TEST_READY 8s -set TEST_READY yes");
        if (!WaitFor([] { return Run("xprop -root TEST_READY").ends_with("\"yes\""); }))
            throw std::runtime_error("openbox did not start");
    }
    ~TestScreen()
    {
        End(m_nManager);
        End(m_nServer);
        if (m_previous.empty())
            unsetenv("DISPLAY");
        else
            setenv("DISPLAY", m_previous.c_str(), 1);
    }
    TestScreen(const TestScreen&) = delete;
    TestScreen& operator=(const TestScreen&) = delete;

    const std::string& GetName() const { return m_name; }

    // Takes the display away from everybody, as a crash of the server does.
    void Kill() { End(m_nServer); }
    // DISPLAY names nobody's from now on. Without it, that of a killed server may soon be another test's.
    void NameNobody() const { setenv("DISPLAY", GetMissingName().c_str(), 1); }
    std::string GetMissingName() const { return ":9" + m_name.substr(1) + "00"; }

    // What a command prints on this screen, without the last line end: "xdotool key Return", "xprop -id 5".
    static std::string Run(const std::string& command)
    {
        std::string output;
        FILE* pipe = popen((command + " 2>&1").c_str(), "re");
        if (!pipe)
            return output;
        char part[4096];
        while (const size_t length = std::fread(part, 1, sizeof(part), pipe))
            output.append(part, length);
        pclose(pipe);
        while (output.ends_with('\n'))
            output.pop_back();
        return output;
    }

    // The open menus and lists that dropped down, a line each. Whatever is typed goes there.
    static std::string GetMenus()
    {
        return Run("xdotool search --onlyvisible --classname '^Velmora Menu' 2>/dev/null");
    }
    static bool WaitForMenu()
    {
        return WaitFor([] { return !GetMenus().empty(); });
    }

private:
    template <typename... T>
    static pid_t Start(const char* pProgram, const T&... arguments)
    {
        const pid_t parent = getpid();
        const pid_t process = fork();
        if (process != 0)
            return process;
        prctl(PR_SET_PDEATHSIG, SIGTERM);   // a test that crashes leaves nothing behind
        if (getppid() != parent)
            _exit(127);
        const int silence = open("/dev/null", O_WRONLY);
        dup2(silence, 1);
        dup2(silence, 2);
        execlp(pProgram, pProgram, GetText(arguments)..., nullptr);
        _exit(127);
    }
    static const char* GetText(const std::string& text) { return text.c_str(); }
    static const char* GetText(const char* pText) { return pText; }

    static void End(pid_t& nProcess)
    {
        if (nProcess <= 0)
            return;
        kill(nProcess, SIGTERM);
        waitpid(nProcess, nullptr, 0);
        nProcess = 0;
    }

    std::string m_name;
    std::string m_previous;   // what DISPLAY named before
    pid_t m_nServer = 0;
    pid_t m_nManager = 0;
};
