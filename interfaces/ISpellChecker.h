#pragma once

class ISpellCheckerCallback
{
public:
    virtual void OnSpellCheckerChanged() = 0;   // the dictionary grew

protected:
    ~ISpellCheckerCallback() = default;
};

// Checks words against the user's dictionary. The caller owns and deletes it.
class ISpellChecker
{
public:
    virtual ~ISpellChecker() = default;
    virtual void SetCallback(int nReserved, ISpellCheckerCallback* pCallback) = 0;
    // True when the word is accepted. ppSuggestions may be null; otherwise its text, a block of the shared allocator,
    // is replaced by a string array written as text. bAdd puts the word into the user's own dictionary first.
    virtual bool Check(const wchar_t* pWord, wchar_t** ppSuggestions = nullptr, bool bAdd = false,
                       bool bReserved = false) = 0;
};
