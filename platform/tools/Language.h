#pragma once

#include "interfaces/IKxLanguage.h"

#include <string>

// Translates through the message catalogues of the system: "velmora.mo" below "locale" in the user's data folder, for
// the language of the environment.
class Language final : public IKxLanguage
{
public:
    void Translate(IKxDllString* pText) override;
    void TranslateEx(IKxDllString* pText, intptr_t nExtra) override;
    void TranslateWindow(unsigned long) override {}   // a window's texts are translated when they are set
    wchar_t* GetLanguageName() override;

    // The text itself where it has no translation.
    static std::wstring Translate(const std::wstring& text);

    void Reset();
};
