#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"

bool DrawSkinItemBackground(IKxImage* /*pImage*/, const KxRect& /*rect*/, const KxItemState& /*state*/,
                            const KxItemColours& /*colours*/, const wchar_t* /*pSection*/, const wchar_t* /*pItem*/,
                            bool /*bFillBackground*/)
{
    return false;
}

KxEditColours GetEditColours(bool /*bEnabled*/, bool /*bFocused*/, bool /*bHot*/)
{
    return {};
}

bool DrawEditFrame(CGDIBuffer* /*pBuffer*/, const KxRect& /*rect*/, const KxString& /*strText*/,
                   const KxEditFrameStyle& /*style*/)
{
    return false;
}

int GetComboBoxArrowWidth()
{
    return 16;
}

KxRect GetEditTextMargins()
{
    return {5, 3, 5, 3};
}

KxSize GetButtonSize(const KxString& /*strText*/, bool bMinimum, const wchar_t* /*pSection*/, const wchar_t* /*pItem*/)
{
    return bMinimum ? KxSize{75, 23} : KxSize{};
}

KxRect GetGroupboxBorders()
{
    return {};
}
