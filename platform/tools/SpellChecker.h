#pragma once

#include "interfaces/ISpellChecker.h"

#include <memory>
#include <string>

class Hunspell;

// Uses the hunspell dictionary of the environment's language, else the American English one. Without any dictionary it
// accepts every word. Words of the user's own stand in "Dictionary.txt" in the data folder.
class SpellChecker final : public ISpellChecker
{
public:
    SpellChecker();
    ~SpellChecker() override;

    void SetCallback(int nReserved, ISpellCheckerCallback* pCallback) override;
    bool Check(const wchar_t* pWord, wchar_t** ppSuggestions, bool bAdd, bool bReserved) override;

private:
    void Add(const std::string& word);

    std::unique_ptr<Hunspell> m_pHunspell;   // null without a dictionary
    ISpellCheckerCallback* m_pCallback = nullptr;
};
