#pragma once

#include "KxCoreLib/UI/controls/KxButtonBase.h"

class IKxSkinElement;

// A push button, drawn from a skin part with a frame for each look and its caption in the middle.
class KxButton : public KxButtonBase
{
public:
    KxButton();
    ~KxButton() override;

    // Empty names stand for the ordinary button. Any other part ends the least size of a standard button, for good.
    void SetSkinSection(const KxString& section);
    void SetSkinItem(const KxString& item);
    void SetStretch(bool bStretch);   // false: the part keeps its own size, in the middle
    IKxSkinElement* GetSkinPart(bool bCustomOnly);
    void PlaceAtSkinPart(const KxRect& rect);

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    const char* GetClassName() override { return "KxButton"; }
    bool IsKindOf(const char* pClassName) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool HitTestClient(const KxPoint& point, uint32_t nFlags) override;
    void OnAutoRepeat() override;

private:
    const wchar_t* GetSectionName() const;
    const wchar_t* GetItemName() const;
    void SetSkinName(KxString& name, const KxString& newName, const wchar_t* pDefault);

    bool m_bStandardSize = true;
    KxString m_skinSection;
    KxString m_skinItem;
    bool m_bStretch = true;
};
