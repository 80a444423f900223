#include "KxCoreLib/system/KxSpawn.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

pid_t SpawnProgram(const std::vector<std::string>& words, int nOutput)
{
    std::vector<char*> arguments;
    for (const std::string& word : words)
        arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    arguments[0] += words[0].rfind('/') + 1;

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    if (nOutput >= 0)
        posix_spawn_file_actions_adddup2(&files, nOutput, STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);

    // What this thread blocks and the host ignores is no business of the program.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t signals;
    sigemptyset(&signals);
    posix_spawnattr_setsigmask(&attributes, &signals);
    sigaddset(&signals, SIGPIPE);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);

    pid_t nProcess;
    const int nError = posix_spawnp(&nProcess, words[0].c_str(), &files, &attributes, arguments.data(), environ);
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

bool WaitForProgram(pid_t nProcess, std::chrono::milliseconds limit, int& nStatus)
{
    const auto end = std::chrono::steady_clock::now() + limit;
    pid_t nEnded;
    while ((nEnded = waitpid(nProcess, &nStatus, WNOHANG)) == 0 && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    if (nEnded < 0)
        nStatus = -1;
    return nEnded != 0;
}

static void ReadToEnd(int nFile, std::string& output)
{
    char aPiece[4096];
    ssize_t nRead;
    while ((nRead = read(nFile, aPiece, sizeof(aPiece))) > 0 || (nRead < 0 && errno == EINTR))
        if (nRead > 0)
            output.append(aPiece, size_t(nRead));
}

int SpawnAndRead(const std::vector<std::string>& words, std::string& output)
{
    int aPipe[2];
    if (pipe2(aPipe, O_CLOEXEC) != 0)
        return -1;
    const pid_t nProcess = SpawnProgram(words, aPipe[1]);
    close(aPipe[1]);
    if (nProcess > 0)
        ReadToEnd(aPipe[0], output);
    close(aPipe[0]);
    return nProcess > 0 ? WaitForProgram(nProcess) : -1;
}
