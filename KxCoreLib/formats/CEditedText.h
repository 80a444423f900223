#pragma once

#include "KxCoreLib/text/KxString.h"

// A long text that is changed at one place after the other. A gap stays where it was changed last, so that the next
// change moves only what lies between the two. One thread at a time, also for reading.
class CEditedText
{
public:
    CEditedText() = default;
    CEditedText(const CEditedText&) = delete;
    CEditedText& operator=(const CEditedText&) = delete;

    void Set(const KxString& text);
    const KxString& Get() const;   // closes the gap, which moves the text behind it
    int GetLength() const { return m_nLength; }
    void Replace(int nOffset, int nRemove, const KxString& text);

    // A pointer to which offsets from start to end are added. What follows there is more of the text or a terminator.
    // Valid until the next change or the next piece.
    const wchar_t* GetPiece(int nStart, int nEnd) const;
    wchar_t GetChar(int nOffset) const { return m_text.GetText()[nOffset < m_nGapStart ? nOffset : nOffset + m_nGap]; }
    KxString Mid(int nOffset, int nCount) const;

private:
    void Widen(int nInsert);
    void MoveGap(int nOffset) const;

    mutable KxString m_text;       // locked while it has a gap
    int m_nLength = 0;             // without the gap
    mutable int m_nGapStart = 0;   // where a terminator stands while there is a gap
    mutable int m_nGap = 0;
};
