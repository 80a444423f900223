#include "KxCoreLib/system/KxCommandLine.h"

#include <utility>

void KxCommandLine::SetArguments(const KxStringArray& arguments, bool bTrim)
{
    const KxStringArray source = arguments;   // may be this list itself
    Clear();
    for (KxString strArgument : source)
    {
        if (bTrim)
            strArgument.TrimChars(L" \"");
        m_arguments.Add(strArgument);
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
        KxString strArgument;
        strArgument.SetUTF8(ppArguments[i]);
        arguments.Add(strArgument);
    }
    SetArguments(arguments, true);
    m_nArgc = nCount;
    m_ppArgv = ppArguments;
}

void KxCommandLine::SetCommandLine(const KxString& strText)
{
    KxStringArray tokens;
    KxString strToken;
    bool bInQuotes = false;
    const auto endToken = [&]
    {
        tokens.Add(strToken);
        strToken.Empty();
    };
    for (int i = 0; i < strText.GetLength(); i++)
    {
        const wchar_t ch = strText[i];
        if (ch == L'"' && !strText.IsEscapedAt(i, L'\\'))
        {
            if (bInQuotes)
                endToken();
            bInQuotes = !bInQuotes;
        }
        else if (ch != L' ' || bInQuotes)
            strToken.AppendChar(ch);
        else if (!strToken.IsEmpty())
            endToken();
    }
    if (!strToken.IsEmpty())
        endToken();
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

bool KxCommandLine::FindArgument(const KxString& strName, KxCommandLineSwitch* pFound, int nIgnoreLast, int nMode) const
{
    if (pFound)
    {
        pFound->m_strArgument.Empty();
        pFound->m_values.RemoveAll();
    }
    const auto matches = [&](const KxString& strArgument)
    {
        if (nMode == WHOLE)
            return TextEqualsNoCase(strArgument, strName);
        return nMode == PREFIX && strArgument.StartsWith(strName, true);
    };
    int nMatch = 0;
    const int nCandidates = m_arguments.GetCount() - nIgnoreLast;
    while (nMatch < nCandidates && !matches(m_arguments[nMatch]))
        ++nMatch;
    if (nMatch >= nCandidates)
        return false;
    if (!pFound)
        return true;
    pFound->m_strArgument = m_arguments[nMatch];
    for (int i = nMatch + 1; i < m_arguments.GetCount(); i++)
        pFound->m_values.Add(m_arguments[i]);
    return true;
}

bool KxCommandLine::FindSwitch(const KxString& strName, KxCommandLineSwitch* pFound, int nIgnoreLast) const
{
    return FindArgument(L'/' + strName, pFound, nIgnoreLast, WHOLE) ||
           FindArgument(L'-' + strName, pFound, nIgnoreLast, WHOLE);
}

bool KxCommandLine::ReplaceArgument(const KxString& strName, const KxString& strReplacement)
{
    const bool bFound = m_arguments.Contains(strName, false, true);
    m_arguments.ReplaceElements(strName, strReplacement, false);
    return bFound;
}

KxString KxCommandLine::QuoteArgument(KxString& strArgument)
{
    strArgument.Replace(L"\"", L"\\\"");
    if (strArgument.IsEmpty() || strArgument.FindOneOf(L" '()") >= 0)
        strArgument = L'"' + strArgument + L'"';
    return strArgument;
}

KxString KxCommandLine::ToString(int nFirst) const
{
    KxStringArray quoted;
    for (int i = nFirst; i < m_arguments.GetCount(); i++)
    {
        KxString strArgument = m_arguments[i];
        quoted.Add(QuoteArgument(strArgument));
    }
    return quoted.Join(L" ");
}
