/*
 * Draws a radio button and keeps its check state in step with its group. Clicks go through
 * SetCheck(), which stores the state, has the group uncheck the others and then notifies. The
 * arrow keys are handed to the group, which moves the selection. Drawing also records the hit
 * area, so GetHitRect() reflects the last OnDraw() and is empty before it.
 */
#include "KxCoreLib/UI/controls/KxRadio.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxRadioArray.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <climits>
#include <string_view>

static constexpr int GAP = 4;   // between circle and caption

static IKxSkinElement* GetCirclePart()
{
    return KxTools::GetSkinPart(L"Frame", L"RadioButton");
}

KxRadio::KxRadio(KxRadioArray* pGroup) : m_pGroup(pGroup) {}

KxRadio::~KxRadio() = default;

bool KxRadio::IsKindOf(const char* pClassName)
{
    // The string_view makes this compare the characters, not the pointers.
    return pClassName == std::string_view("KxRadio") || KxButtonBase::IsKindOf(pClassName);
}

void KxRadio::SetCheck(int nCheck, bool bNotify)
{
    if (nCheck == m_nCheck)
        return;
    m_nCheck = nCheck;
    Redraw();
    if (nCheck == 0)
        return;   // only the radio button that was chosen tells its owner
    // Comes before the notification, so that the receiver finds the others already unchecked.
    if (m_pGroup)
        m_pGroup->UncheckOthers(this);
    if (bNotify)
        Notify(NOTIFY_CLICKED);
}

void KxRadio::SetSeparator(bool bSeparator)
{
    m_bSeparator = bSeparator;
    Redraw();
}

void KxRadio::Click()
{
    // A click on a checked button does nothing: it can't be unchecked this way, and no second
    // notification goes out.
    if (m_nCheck == 0)
        SetCheck(1, true);
}

int KxRadio::GetCaptionIndent()
{
    IKxSkinElement* pPart = GetCirclePart();
    return pPart ? pPart->GetSize().cx + ScaleForDPI(GAP) : 0;
}

KxSize KxRadio::GetPreferredSize(const KxSizeQuery& query)
{
    KxSize size = GetTextSize(m_text, GetFont(), TEXT_FORMAT, query.nWidthLimit > 0 ? query.nWidthLimit : INT_MAX);
    size.cx += GetCaptionIndent();
    return size;
}

bool KxRadio::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    IKxSkinElement* pPart = GetCirclePart();
    IKxImage* pImage = pBuffer->GetImage();
    if (!pPart || !pImage)
        return true;
    const int nSide = pPart->GetSize().cx;
    CLayoutHelper layout(rect);
    const KxRect column = layout.TakeFromLeft(nSide, -1, ScaleForDPI(GAP));
    // Beside the first of several lines, or in the middle of the only one.
    const int nLine = GetTextLinesHeight(1);
    KxRect circle = CLayoutHelper(column).GetCenteredRect(nSide, nSide, 0, true);
    if (column.GetHeight() >= 2 * nLine)
        circle = KxRect::At({column.left, column.top + (nSide < nLine ? (nLine - nSide) / 2 : 0)}, {nSide, nSide});
    // The images of the part alternate between unchecked and checked for each button state: state
    // 1 gives image 2 unchecked and 3 checked.
    pPart->Draw(pImage, circle, 2 * m_nState + (m_nCheck != 0));

    KxRect caption = layout.GetRemainingRect();
    DrawButtonText(pBuffer, caption, m_text, L"Frame::RadioButton", false);
    if (m_bSeparator)
    {
        // Uses caption.right as DrawButtonText() leaves it, as does the hit area below, so both
        // must come after that call.
        const int nLeft = m_text.IsEmpty() ? caption.left : caption.right + ScaleForDPI(8);
        DrawEtchedLine(pImage, nLeft, rect.right, rect);
    }
    // Relative to the left edge of the drawing area: with rect.left at 10 and the caption ending
    // at 90, the width is 80.
    m_hitRect = {0, 0, caption.right - rect.left, rect.GetHeight()};
    return true;
}

int64_t KxRadio::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    const int64_t nResult = KxButtonBase::OnKeyDown(nKey, nRepeat, nFlags);
    // The base class handles the key first, and that may close the window; hence the test before
    // the group is used.
    if (IsWindow() && m_pGroup && (nKey == KEY_UP || nKey == KEY_DOWN))
        m_pGroup->MoveSelection(nKey == KEY_DOWN);
    return nResult;
}

bool KxRadio::GetWantsSpecialKey(uint32_t nKeysym)
{
    // OnKeyDown() needs the up and down keys to move the selection, so they are claimed here.
    return nKeysym == KEY_UP || nKeysym == KEY_DOWN || KxButtonBase::GetWantsSpecialKey(nKeysym);
}
