#pragma once

#include <cstdint>

class IKxDllString;

// Translates what the user reads. Without a translation a text stays as it is.
class IKxLanguage
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Translate(IKxDllString* pText) = 0;
    virtual void TranslateEx(IKxDllString* pText, intptr_t nExtra) = 0;
    virtual void TranslateWindow(unsigned long nWindow) = 0;
    virtual void Reserved5() {}
    virtual wchar_t* GetLanguageName() = 0;   // "English"; also names a folder. The caller frees it

protected:
    ~IKxLanguage() = default;
};
