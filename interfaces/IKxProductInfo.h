#pragma once

#include <cstdint>

// What the installed product is called, where it keeps its data and how it looks. Returned texts come from the shared
// allocator and belong to the caller.
class IKxProductInfo
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    // On failure the text at ppError may have been freed and replaced by a message. bForce reads it again.
    virtual bool Load(const wchar_t* pFolder, wchar_t** ppError, bool bForce, intptr_t nContext) = 0;
    virtual void Reserved3() {}
    virtual wchar_t* GetName(int nKind) = 0;   // 3 the short name, 4 the full one
    virtual wchar_t* GetNameSuffix() = 0;      // follows the short name in the class name of the main window
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual void Reserved11() {}
    virtual wchar_t* GetUserDataFolder() = 0;
    virtual void Reserved13() {}
    virtual void Reserved14() {}
    virtual void Reserved15() {}
    virtual void Reserved16() {}
    virtual void Reserved17() {}
    virtual void Reserved18() {}
    virtual void Reserved19() {}
    virtual void Reserved20() {}
    virtual void Reserved21() {}
    virtual void Reserved22() {}
    virtual int GetOption(int nId) = 0;
    virtual void Reserved24() {}
    virtual void Reserved25() {}
    virtual void Reserved26() {}
    virtual void Reserved27() {}
    virtual wchar_t* GetString(int nIndex, bool bFlag) = 0;
    virtual void Reserved29() {}
    virtual wchar_t* GetStringById(int nId) = 0;
    virtual wchar_t* GetStringFor(intptr_t nFirst, intptr_t nSecond, intptr_t nThird) = 0;
    // 0x00BBGGRR. A section ("List", "Tree") may have its own colour for a number, null asks for the common one.
    virtual uint32_t GetColor(int nIndex, const wchar_t* pSection) = 0;
    virtual wchar_t* GetSetting(const wchar_t* pPath, const wchar_t* pDefault, intptr_t nThird, intptr_t nFourth) = 0;

protected:
    ~IKxProductInfo() = default;
};
