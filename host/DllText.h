/*
 * Holds a wide string that other code fills, either in one go through SetText or by writing into
 * the memory from GetBuffer and then settling the length with ReleaseBuffer.
 */
#pragma once

#include "interfaces/IKxDllString.h"

#include <cwchar>
#include <string>

// A text that the plug-in fills.
class DllText : public IKxDllString
{
public:
    const wchar_t* GetText() override { return m_text.c_str(); }
    void SetText(const wchar_t* pText, int nLength) override
    {
        m_text.assign(pText, nLength < 0 ? wcslen(pText) : size_t(nLength));
    }
    void Empty() override { m_text.clear(); }
    wchar_t* GetBuffer(int nMinChars, bool bKeepText) override
    {
        if (!bKeepText)
            m_text.clear();
        // Grows the text where needed but does not shorten it; ReleaseBuffer does that.
        if (nMinChars > int(m_text.size()))
            m_text.resize(size_t(nMinChars));
        return m_text.data();
    }
    int ReleaseBuffer(int nNewLength) override
    {
        // A negative length means that the writer ended the text with a zero, up to which it is
        // measured.
        m_text.resize(nNewLength < 0 ? wcslen(m_text.c_str()) : size_t(nNewLength));
        return int(m_text.size());
    }

private:
    std::wstring m_text;
};
