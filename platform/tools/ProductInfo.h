/*
 * Declares an implementation of IKxProductInfo without any state of its own: the answers depend on
 * the arguments, constants and free functions.
 */
#pragma once

#include "interfaces/IKxProductInfo.h"

class ProductInfo final : public IKxProductInfo
{
public:
    /* Only pFolder and ppError have an effect. ppError may be null, and its text is replaced only
       on failure. */
    bool Load(const wchar_t* pFolder, wchar_t** ppError, bool bForce, intptr_t nContext) override;
    wchar_t* GetName(int nKind) override;
    wchar_t* GetNameSuffix() override;
    wchar_t* GetUserDataFolder() override;
    int GetOption(int nId) override;
    wchar_t* GetString(int nIndex, bool bFlag) override;
    wchar_t* GetStringById(int nId) override;
    wchar_t* GetStringFor(intptr_t nFirst, intptr_t nSecond, intptr_t nThird) override;
    uint32_t GetColor(int nIndex, const wchar_t* pSection) override;
    wchar_t* GetSetting(const wchar_t* pPath, const wchar_t* pDefault, intptr_t nThird, intptr_t nFourth) override;
};
