#include "KxCoreLib/files/KxSystemProgram.h"

#include "KxCoreLib/system/KxSpawn.h"

#include <sys/wait.h>

int RunSystemProgram(std::initializer_list<std::string> arguments, std::string* pOutput)
{
    int nStatus = -1;
    if (pOutput)
        nStatus = SpawnAndRead(arguments, *pOutput);
    else if (const pid_t nProcess = SpawnProgram(arguments); nProcess > 0)
        nStatus = WaitForProgram(nProcess);
    return nStatus != -1 && WIFEXITED(nStatus) ? WEXITSTATUS(nStatus) : -1;
}
