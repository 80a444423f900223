#pragma once

#include "interfaces/IKxDllString.h"

#include <cwchar>
#include <string>

// A text that the plug-in fills.
class DllText : public IKxDllString
{
public:
    const wchar_t* GetText() override { return m_strText.c_str(); }
    void SetText(const wchar_t* pText, int nLength) override
    {
        m_strText.assign(pText, nLength < 0 ? wcslen(pText) : size_t(nLength));
    }
    void Empty() override { m_strText.clear(); }
    wchar_t* GetBuffer(int nMinChars, bool bKeepText) override
    {
        if (!bKeepText)
            m_strText.clear();
        if (nMinChars > int(m_strText.size()))
            m_strText.resize(size_t(nMinChars));
        return m_strText.data();
    }
    int ReleaseBuffer(int nNewLength) override
    {
        m_strText.resize(nNewLength < 0 ? wcslen(m_strText.c_str()) : size_t(nNewLength));
        return int(m_strText.size());
    }

private:
    std::wstring m_strText;
};
