#pragma once

#include <chrono>
#include <string>
#include <sys/types.h>
#include <vector>

// How other programs are started: found on the PATH, without a shell, with nothing to read and none of this process's
// files but its standard output and error.

// The process id, or -1. The standard output goes to nOutput when that is a file.
pid_t SpawnProgram(const std::vector<std::string>& words, int nOutput = -1);

// The raw wait status, or -1 when the host has taken it.
int WaitForProgram(pid_t nProcess);
// False when it still runs after that time.
bool WaitForProgram(pid_t nProcess, std::chrono::milliseconds limit, int& nStatus);

// Both, with everything the program prints in between. -1 also when it could not be started.
int SpawnAndRead(const std::vector<std::string>& words, std::string& output);
