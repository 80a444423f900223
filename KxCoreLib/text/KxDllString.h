#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxDllString.h"

#include <cwchar>

// Hands one of the caller's strings to another library for the length of one call. The string is not owned.
class KxDllString final : public IKxDllString
{
public:
    explicit KxDllString(KxString& string) : m_string(string) {}

    const wchar_t* GetText() override { return m_string; }
    void SetText(const wchar_t* pText, int nLength) override
    {
        m_string.SetChars(pText, nLength >= 0 ? nLength : pText ? int(wcslen(pText)) : 0);
    }
    void Empty() override { m_string.Empty(); }
    wchar_t* GetBuffer(int nMinChars, bool bKeepText) override
    {
        return m_string.GetBuffer(nMinChars, false, bKeepText);
    }
    int ReleaseBuffer(int nNewLength) override { return m_string.ReleaseBuffer(nNewLength); }

private:
    KxString& m_string;
};
