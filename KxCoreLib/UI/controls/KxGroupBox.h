#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"

// A frame with a caption. The controls inside are its neighbours, not its children.
class KxGroupBox : public KxControlWnd
{
public:
    KxGroupBox();
    ~KxGroupBox() override;

    using KxControlWnd::Create;
    bool Create(const KxWndPtr& parent, const KxString& caption);

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    KxString GetWindowText() override;
    void SetWindowText(const KxString& text) override;

private:
    KxString m_caption;
};
