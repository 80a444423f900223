#pragma once

class IKxDllString;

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
    // True when the word is accepted. pSuggestions, which may be null, receives a list of texts, each written
    // (length:text). bAdd with bPermanent puts the word into the user's own dictionary first.
    virtual bool Check(const wchar_t* pWord, IKxDllString* pSuggestions, bool bAdd, bool bPermanent) = 0;
};
