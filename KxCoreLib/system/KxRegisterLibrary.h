#pragma once

#include <cstdint>

class KxString;

// Calls a library's own registration, or the way back, in the library's folder: no other thread may rely on the working
// folder meanwhile.
bool RegisterLibrary(const KxString& libraryPath, bool bRegister);
bool IsRegistrableLibraryName(const KxString& name);   // holds ".dll", ".ocx" or ".ax" anywhere
bool GetWMAVersionInfo(uint8_t nArgument);             // asks an input plug-in, which may be missing, once
