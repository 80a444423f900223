#include "KxCoreLib/files/KxSystemProgram.h"

#include <cerrno>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

static void ReadToEnd(int nDescriptor, std::string& output)
{
    char aBuffer[4096];
    ssize_t nRead;
    while ((nRead = read(nDescriptor, aBuffer, sizeof(aBuffer))) > 0 || (nRead == -1 && errno == EINTR))
        if (nRead > 0)
            output.append(aBuffer, size_t(nRead));
}

static int WaitForExitStatus(pid_t nProcess)
{
    int nStatus = 0;
    pid_t nResult;
    do
        nResult = waitpid(nProcess, &nStatus, 0);
    while (nResult == -1 && errno == EINTR);
    return nResult == nProcess && WIFEXITED(nStatus) ? WEXITSTATUS(nStatus) : -1;
}

int RunSystemProgram(std::initializer_list<std::string> arguments, std::string* pOutput)
{
    std::vector<char*> pointers;
    for (const std::string& argument : arguments)
        pointers.push_back(const_cast<char*>(argument.c_str()));
    pointers.push_back(nullptr);

    int aPipe[2] = {-1, -1};
    if (pOutput && pipe2(aPipe, O_CLOEXEC) != 0)
        return -1;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // A question of the program must not wait for the host's terminal.
    posix_spawn_file_actions_addopen(&actions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    if (pOutput)
        posix_spawn_file_actions_adddup2(&actions, aPipe[1], STDOUT_FILENO);
    pid_t nProcess = 0;
    const bool bStarted = posix_spawnp(&nProcess, pointers[0], &actions, nullptr, pointers.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);

    if (pOutput)
    {
        close(aPipe[1]);
        if (bStarted)
            ReadToEnd(aPipe[0], *pOutput);
        close(aPipe[0]);
    }
    return bStarted ? WaitForExitStatus(nProcess) : -1;
}
