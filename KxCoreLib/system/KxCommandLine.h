#pragma once

#include "KxCoreLib/text/KxStringArray.h"

// What a search in the arguments found: the argument as it was written, and all that follow it.
struct KxCommandLineSwitch
{
    KxString m_argument;
    KxStringArray m_values;
};

// A program's arguments, without its name.
class KxCommandLine
{
public:
    KxCommandLine() = default;
    explicit KxCommandLine(const KxStringArray& arguments, bool bTrim = false) { SetArguments(arguments, bTrim); }
    explicit KxCommandLine(const KxString& text) { SetCommandLine(text); }

    void Clear() { m_arguments.RemoveAll(); }
    // Trimming takes blanks and double quotes off both ends of each argument.
    void SetArguments(const KxStringArray& arguments, bool bTrim);
    // A vector begins with the program's name. The 8-bit one must stay valid for as long as GetArgcArgv is asked.
    void SetArguments(int nCount, const wchar_t* const* ppArguments);
    void SetArguments(int nCount, char** ppArguments);
    void SetCommandLine(const KxString& text);
    bool GetArgcArgv(int* pCount, char*** pppArguments) const;

    // Case does not matter. The last nIgnoreLast arguments are never matched. pFound may be null.
    enum Mode
    {
        WHOLE = 0,
        PREFIX = 1
    };
    bool FindArgument(const KxString& name, KxCommandLineSwitch* pFound, int nIgnoreLast, int nMode) const;
    bool FindSwitch(const KxString& name, KxCommandLineSwitch* pFound, int nIgnoreLast) const;   // "/name", "-name"
    bool ReplaceArgument(const KxString& name, const KxString& replacement);

    static KxString QuoteArgument(KxString& argument);   // changes the argument itself
    KxString ToString(int nFirst) const;
    KxString GetCommandLine(int nFirst) const { return ToString(nFirst); }

    const KxStringArray& GetArguments() const { return m_arguments; }

private:
    KxStringArray m_arguments;
    int m_nArgc = 0;
    char** m_ppArgv = nullptr;
};
