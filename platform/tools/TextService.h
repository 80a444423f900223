/*
 * Declares the text service; the class has no fields, so a call leaves nothing behind in the
 * object.
 */
#pragma once

#include "interfaces/IKxTextService.h"

class TextService final : public IKxTextService
{
public:
    /* Changes pText itself and never lengthens it. */
    void Transform(wchar_t* pText) override;
    int Compare(const wchar_t* pFirst, const wchar_t* pSecond, int nLength, int nOption) override;
    int CompareEx(const wchar_t* pFirst, const wchar_t* pSecond, int nOption, int nLength) override;
    int CompareForSort(const wchar_t* pFirst, const wchar_t* pSecond, uint32_t nFlags, int nOption,
                       int nLength) override;
    /* The index of the first match, or -1. */
    int Find(const wchar_t* pText, const wchar_t* pPattern, uint32_t nMode) override;
    int Matches(const wchar_t* pItemText, const wchar_t* pTyped) override;
    bool IsNumberStart(const wchar_t* pText) override;
    /* The block belongs to the caller; null when the letter has no forms or memory runs out. */
    wchar_t* GetAlternatives(wchar_t letter) override;
    int GetLeadingWordLength(const wchar_t* pText) override;
    int GetTrailingWordLength(const wchar_t* pText, int nLength) override;
};
