#pragma once

#include "platform/tools/skin/SkinElement.h"

#include <map>

// The skin of our windows: all of it is drawn by code, at the scale of the screen.
class SkinService final : public IKxSkinService
{
public:
    SkinService();

    void Load() override {}
    IKxSkinElement* GetElement(const wchar_t* pSection, const wchar_t* pItem, int nFlag) override;
    IKxImage* GetImage(const wchar_t* pFullName) override;
    bool HasElement(const wchar_t* pSection, const wchar_t* pItem) override;
    int GetValue(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool bFirst = true, bool bSecond = true,
                 bool bThird = false) override;
    int GetInteger(const wchar_t* pSection, const wchar_t* pKey, int nDefault, bool bScaled) override;
    KxRect GetRect(const wchar_t* pSection, const wchar_t* pKey, int nHorizontal, int nVertical, bool bFirst,
                   bool bSecond) override;
    void Highlight(IKxImage* pImage) override;
    void SetFlag(int nFlag) override { m_nFlag = nFlag; }
    int GetFlag() override { return m_nFlag; }
    bool IsInUse() override { return false; }   // menus are painted in colours
    IKxSkinElement* GetTooltipBackground() override;

private:
    struct CNames
    {
        const wchar_t* m_pSection;
        const wchar_t* m_pItem;
    };
    struct CIsBefore   // whatever the case of the letters
    {
        bool operator()(const CNames& first, const CNames& second) const;
    };

    std::map<CNames, SkinElement, CIsBefore> m_elements;
    int m_nFlag = 0;
};
