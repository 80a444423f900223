/*
 * Takes a program's arguments from a list, an argument vector or one line of text, searches them
 * and turns them back into text. Each way in ends at the first SetArguments, which replaces the
 * list. The 8-bit vector is also remembered as given, apart from the list, for GetArgcArgv.
 */
#include "KxCoreLib/system/KxCommandLine.h"

#include <utility>

void KxCommandLine::SetArguments(const KxStringArray& arguments, bool bTrim)
{
    const KxStringArray source = arguments;   // may be this list itself
    Clear();
    for (KxString argument : source)
    {
        if (bTrim)
            argument.TrimChars(L" \"");
        m_arguments.Add(argument);
    }
}

void KxCommandLine::SetArguments(int nCount, const wchar_t* const* ppArguments)
{
    KxStringArray arguments;
    for (int i = 1; i < nCount; i++)
        arguments.Add(ppArguments[i]);
    SetArguments(arguments, true);
}

void KxCommandLine::SetArguments(int nCount, char** ppArguments)
{
    KxStringArray arguments;
    for (int i = 1; i < nCount; i++)
    {
        KxString argument;
        argument.SetUTF8(ppArguments[i]);
        arguments.Add(argument);
    }
    SetArguments(arguments, true);
    m_nArgc = nCount;
    m_ppArgv = ppArguments;
}

// Blanks outside quotes end an argument, and so does a closing quote, even with nothing before it:
// a "b c" "" gives a, b c and an empty argument. An opening quote does not: x="a b" gives x=a b. A
// quote after a backslash is an ordinary character, and the backslash stays.
void KxCommandLine::SetCommandLine(const KxString& text)
{
    KxStringArray tokens;
    KxString token;
    bool bInQuotes = false;
    const auto endToken = [&]
    {
        tokens.Add(token);
        token.Empty();
    };
    for (int i = 0; i < text.GetLength(); i++)
    {
        const wchar_t ch = text[i];
        if (ch == L'"' && !text.IsEscapedAt(i, L'\\'))
        {
            if (bInQuotes)
                endToken();
            bInQuotes = !bInQuotes;
        }
        else if (ch != L' ' || bInQuotes)
            token.AppendChar(ch);
        else if (!token.IsEmpty())
            endToken();
    }
    if (!token.IsEmpty())
        endToken();
    // Not trimmed, or blanks at the ends of a quoted argument would be lost.
    SetArguments(tokens, false);
}

bool KxCommandLine::GetArgcArgv(int* pCount, char*** pppArguments) const
{
    if (!m_nArgc || !m_ppArgv)
        return false;
    *pCount = m_nArgc;
    *pppArguments = m_ppArgv;
    return true;
}

bool KxCommandLine::FindArgument(const KxString& name, KxCommandLineSwitch* pFound, int nIgnoreLast, int nMode) const
{
    if (pFound)
    {
        pFound->m_argument.Empty();
        pFound->m_values.RemoveAll();
    }
    const auto matches = [&](const KxString& argument)
    {
        if (nMode == WHOLE)
            return TextEqualsNoCase(argument, name);
        return nMode == PREFIX && argument.StartsWith(name, true);
    };
    int nMatch = 0;
    // With five arguments and nIgnoreLast 2, only the first three can match; the values below
    // still run to the very end.
    const int nCandidates = m_arguments.GetCount() - nIgnoreLast;
    while (nMatch < nCandidates && !matches(m_arguments[nMatch]))
        ++nMatch;
    if (nMatch >= nCandidates)
        return false;
    if (!pFound)
        return true;
    pFound->m_argument = m_arguments[nMatch];
    for (int i = nMatch + 1; i < m_arguments.GetCount(); i++)
        pFound->m_values.Add(m_arguments[i]);
    return true;
}

bool KxCommandLine::FindSwitch(const KxString& name, KxCommandLineSwitch* pFound, int nIgnoreLast) const
{
    // A match with a slash wins over one with a hyphen, even if the hyphen stands earlier.
    return FindArgument(L'/' + name, pFound, nIgnoreLast, WHOLE) ||
           FindArgument(L'-' + name, pFound, nIgnoreLast, WHOLE);
}

bool KxCommandLine::ReplaceArgument(const KxString& name, const KxString& replacement)
{
    const bool bFound = m_arguments.Contains(name);
    m_arguments.ReplaceElements(name, replacement, false);
    return bFound;
}

KxString KxCommandLine::QuoteArgument(KxString& argument)
{
    // Inner quotes come first, or the outer ones would be escaped too: say "hi" becomes "say
    // \"hi\"".
    argument.Replace(L"\"", L"\\\"");
    if (argument.IsEmpty() || argument.FindOneOf(L" '()") >= 0)
        argument = L'"' + argument + L'"';
    return argument;
}

KxString KxCommandLine::ToString(int nFirst) const
{
    KxStringArray quoted;
    for (int i = nFirst; i < m_arguments.GetCount(); i++)
    {
        // A copy, as QuoteArgument changes what it is given.
        KxString argument = m_arguments[i];
        quoted.Add(QuoteArgument(argument));
    }
    return quoted.Join(L" ");
}
