#pragma once

#include "interfaces/KxFormatArg.h"

#include <cstdint>

// Receives every line that is logged while it is registered, on whichever thread logs it.
class ILogManagerCustomOutput
{
public:
    // The operation stands before the destructor: other modules call it as slot 0.
    virtual void Output(uint32_t nCategory, const wchar_t* pText, int nLength) = 0;
    virtual ~ILogManagerCustomOutput() = default;
};

// Takes log lines from any thread. A line is a text, or a format with pointers to its arguments; without the array the
// text is taken as it is. A category is a bit.
class IKxLogManager
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Log(uint32_t nCategory, const wchar_t* pFunction, const wchar_t* pFormat, KxFormatArg** ppArgs,
                     int nArgs) = 0;
    virtual void LogA(uint32_t nCategory, const wchar_t* pFunction, const char* pFormat, KxFormatArg** ppArgs,
                      int nArgs) = 0;
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void AddOutput(ILogManagerCustomOutput* pOutput) = 0;
    virtual void RemoveOutput(ILogManagerCustomOutput* pOutput) = 0;   // no line reaches it once this has returned

protected:
    ~IKxLogManager() = default;
};
