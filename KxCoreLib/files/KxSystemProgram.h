#pragma once

#include <initializer_list>
#include <string>

// Runs a program of the system, found on the PATH, with exactly these arguments and no shell in between, and waits for
// it. Returns its exit status, or -1 when it could not be started, was killed or its status was taken by the host.
int RunSystemProgram(std::initializer_list<std::string> arguments, std::string* pOutput = nullptr);
