#include "KxCoreLib/UI/controls/KxCheckbox.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <climits>
#include <string_view>

static constexpr int GAP = 4;   // between box and caption

static IKxSkinElement* GetBoxPart()
{
    return KxTools::GetSkinPart(L"Frame", L"CheckBox");
}

KxCheckbox::KxCheckbox() = default;

KxCheckbox::~KxCheckbox() = default;

bool KxCheckbox::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxCheckbox") || KxButtonBase::IsKindOf(pClassName);
}

void KxCheckbox::SetCheck(int nCheck)
{
    if (nCheck == m_nCheck)
        return;
    m_nCheck = nCheck;
    Redraw();
    Notify(NOTIFY_CLICKED);
}

void KxCheckbox::Click()
{
    SetCheck(m_nCheck == CHECKED ? UNCHECKED : CHECKED);
}

KxSize KxCheckbox::GetPreferredSize(const KxSizeQuery& query)
{
    IKxSkinElement* pPart = GetBoxPart();
    const KxSize box = pPart ? pPart->GetSize() : KxSize{ScaleForDPI(16), ScaleForDPI(16)};
    const int nBefore = box.cx + ScaleForDPI(GAP);
    const int nLimit = (query.nWidthLimit > 0 ? query.nWidthLimit : INT_MAX) - nBefore;
    const KxSize text = GetTextSize(m_text, GetFont(), TEXT_FORMAT, std::max(nLimit, 1));
    return {nBefore + text.cx, ScaleForDPI(4) + std::max(box.cy, text.cy)};
}

bool KxCheckbox::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    IKxSkinElement* pPart = GetBoxPart();
    if (!pPart)
        return true;
    const int nSide = pPart->GetSize().cx;
    CLayoutHelper layout(rect);
    KxRect column = layout.SplitLeft(nSide, ScaleForDPI(GAP)).GetRemainingRect();
    KxRect caption = layout.GetRemainingRect();
    DrawButtonText(pBuffer, caption, m_text, L"Frame::Checkbox", false);

    // Beside the first of several lines, or in the middle of the only one.
    KxRect box = CLayoutHelper(column).GetCenteredRect(nSide, nSide, 0, true);
    if (caption.GetHeight() > GetTextSize(L"", GetFont()).cy)
        box = KxRect::At({column.left, caption.top + ScaleForDPI(2)}, {nSide, nSide});

    const int nFrame = 2 * m_nState;
    IKxImage* pImage = pBuffer->GetImage();
    if (m_nCheck != INDETERMINATE)
        pPart->Draw(pImage, box, nFrame + (m_nCheck != UNCHECKED));
    else if (!DrawSkinPart(pImage, box, L"Frame", L"PartlyChecked", m_nState))
    {
        pPart->Draw(pImage, box, nFrame);
        pPart->GetImage()->SetOpacity(128);
        pPart->Draw(pImage, box, nFrame + 1);
        pPart->GetImage()->SetOpacity(255);
    }
    m_hitRect = {0, 0, caption.right - rect.left, rect.GetHeight()};
    return true;
}

bool KxCheckbox::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    return KxButtonBase::HitTestClient(point, nFlags) && (m_hitRect.IsEmpty() || m_hitRect.Contains(point));
}
