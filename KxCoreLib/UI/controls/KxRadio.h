#pragma once

#include "KxCoreLib/UI/controls/KxButtonBase.h"

class KxRadioArray;

// A radio button with its caption at the right. Its group unchecks the others.
class KxRadio : public KxButtonBase
{
public:
    explicit KxRadio(KxRadioArray* pGroup);
    ~KxRadio() override;

    void SetCheck(int nCheck, bool bNotify);
    int GetCheck() const { return m_nCheck; }
    void SetSeparator(bool bSeparator);   // an etched line after the caption
    static int GetCaptionIndent();
    void LeaveGroup() { m_pGroup = nullptr; }

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override;
    const char* GetClassName() override { return "KxRadio"; }
    bool IsKindOf(const char* pClassName) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;
    bool GetWantsSpecialKey(uint32_t nKeysym) override;
    void Click() override;
    virtual KxRect GetHitRect() { return m_hitRect; }

private:
    KxRadioArray* m_pGroup;
    int m_nCheck = 0;
    KxRect m_hitRect{};   // up to the end of the caption, as drawn last
    bool m_bSeparator = false;
};
