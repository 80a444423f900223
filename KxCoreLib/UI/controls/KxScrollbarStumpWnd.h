#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"

class IKxSkinService;

// The square between a vertical and a horizontal scroll bar.
class KxScrollbarStumpWnd : public KxControlWnd
{
public:
    explicit KxScrollbarStumpWnd(IKxSkinService* pSkin);
    ~KxScrollbarStumpWnd() override;

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;

    KxString m_skinSection{L"Scrollbar"};

private:
    IKxSkinService* m_pSkin;
};
