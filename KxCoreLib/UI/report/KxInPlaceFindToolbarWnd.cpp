/*
 * The bar with which the user searches a report control: a close button, a text field, three
 * search buttons and a status text. It does no searching; it passes the text and the direction to
 * its owner, whose Find reports back through SetStatusText. Its buttons and field are wrapped so
 * that Escape, F3 and, in the field, Return reach the bar first. Preferred height and placement
 * both depend on NeedsTwoRows, so the two must ask it about the same width.
 */
#include "KxCoreLib/UI/report/KxInPlaceFindToolbarWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/report/KxInPlaceFindReportCtrl.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <type_traits>

static constexpr int MARGIN = 4;   // pixels
static constexpr int EDIT_WIDTH = 220;
static constexpr int SHORTEST_EDIT_WIDTH = 100;
static constexpr int STATUS_WIDTH = 155;   // its longest text takes two lines

namespace
{
// Leaves the keys of the bar to it.
template <class CONTROL>
class BarControl : public CONTROL
{
public:
    explicit BarControl(KxInPlaceFindToolbarWnd* pBar) : m_pBar(pBar) {}

    bool GetWantsSpecialKey(uint32_t nKey) override { return IsForBar(nKey) || CONTROL::GetWantsSpecialKey(nKey); }
    int64_t OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags) override
    {
        if (!IsForBar(nKey))
            return CONTROL::OnKeyDown(nKey, nRepeat, nFlags);
        // Escape closes the bar, and the owner's layout then removes it together with its
        // controls, so nothing here is used after this call.
        m_pBar->ProcessKey(nKey);
        return 0;
    }
    void OnSetFocus(const KxWndPtr& previous) override
    {
        CONTROL::OnSetFocus(previous);
        m_pBar->OnFocusMoved();
    }
    void OnKillFocus(const KxWndPtr& next) override
    {
        CONTROL::OnKillFocus(next);
        m_pBar->OnFocusMoved();
    }

private:
    // Only the text field gives Return to the bar; on a button the key stays with the button.
    bool IsForBar(uint32_t nKey) const { return m_pBar->WantsKey(nKey, std::is_same_v<CONTROL, KxEditCtrl>); }

    KxInPlaceFindToolbarWnd* m_pBar;
};

template <class CONTROL>
KxTypedWndPtr<CONTROL> Add(KxInPlaceFindToolbarWnd* pBar, const KxString& text)
{
    auto* pControl = new BarControl<CONTROL>(pBar);
    pControl->Create(pBar);
    pControl->SetWindowText(text);
    pBar->AddControl(pControl, true);
    return pControl;
}
}   // namespace

KxInPlaceFindToolbarWnd::KxInPlaceFindToolbarWnd(KxInPlaceFindReportCtrl* pOwner) : m_pOwner(pOwner) {}

bool KxInPlaceFindToolbarWnd::WantsKey(uint32_t nKey, bool bInField) const
{
    // A key added here also needs a branch in ProcessKey, where whatever is not Escape starts a
    // search.
    return nKey == KEY_ESCAPE || nKey == KEY_F3 || (nKey == KEY_RETURN && bInField);
}

void KxInPlaceFindToolbarWnd::ProcessKey(uint32_t nKey)
{
    if (nKey == KEY_ESCAPE)
        OnCloseClick();
    else if (IsKeyDown(KEY_SHIFT))
        OnFindPreviousClick();
    else
        OnFindNextClick();
}

void KxInPlaceFindToolbarWnd::OnFocusMoved()
{
    // A control also loses the focus while its window goes away, when the bar may no longer have
    // one itself.
    if (IsWindow())
        m_pOwner->Redraw();
}

void KxInPlaceFindToolbarWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
    m_closeButton = Add<KxButton>(this, Translate(L"Close"));
    // The field starts with the owner's text, so a bar opened again shows the last one. As the
    // change callback is added further down, filling the field starts no search.
    m_findEdit = Add<KxEditCtrl>(this, m_pOwner->GetFindText());
    CreateAttachedLabel(m_findEdit, Translate(L"Find:"), LABEL_LEFT);
    m_nextButton = Add<KxButton>(this, Translate(L"Find Next (F3)"));
    m_previousButton = Add<KxButton>(this, Translate(L"Find Previous"));
    m_allButton = Add<KxButton>(this, Translate(L"Find All"));
    m_statusText = CreateStatic({});
    m_statusText->m_nFormat = KX_TEXT_MIDDLE;

    m_closeButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnCloseClick);
    m_nextButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnFindNextClick);
    m_previousButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnFindPreviousClick);
    m_allButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnFindAllClick);
    m_findEdit->AddNotifyCallback(this, NOTIFY_TEXT_CHANGED, &KxInPlaceFindToolbarWnd::OnFindTextChange);
}

int KxInPlaceFindToolbarWnd::GetRowHeight()
{
    return std::max(GetTextBoxHeight(1), GetDefaultButtonHeight());
}

int KxInPlaceFindToolbarWnd::GetEditLabelWidth()
{
    // The qualified call bypasses the override that counts the attached label in, so the
    // difference is the label's share.
    return GetControlWidth(m_findEdit) - KxLayoutWnd::GetControlWidth(m_findEdit);
}

int KxInPlaceFindToolbarWnd::GetSearchButtonsWidth()
{
    return GetControlWidth(m_nextButton) + GetControlWidth(m_previousButton) + GetControlWidth(m_allButton) +
           GetSpacing(3);
}

// The edit field gives way first. When that is not enough, the search buttons have a row of their own.
bool KxInPlaceFindToolbarWnd::NeedsTwoRows(int nWidth)
{
    // The width passed in is that of the whole bar, margins included. At 100 % scaling, if the
    // fixed parts take 110 and the search buttons 300, one row needs 110 + 300 + 100 + 155 = 665
    // pixels, and a width of 664 gives two rows.
    const int nFixed = 2 * MARGIN + GetControlWidth(m_closeButton) + GetEditLabelWidth() + GetSpacing(2);
    return nWidth < nFixed + GetSearchButtonsWidth() + ScaleForDPI(SHORTEST_EDIT_WIDTH + STATUS_WIDTH);
}

KxSize KxInPlaceFindToolbarWnd::GetPreferredSize(const KxSizeQuery& query)
{
    // A width limit of -1 means that there is none, so one row is enough.
    const bool bTwoRows = query.nWidthLimit != -1 && NeedsTwoRows(query.nWidthLimit);
    return {-1, GetItemsExtent(bTwoRows ? 2 : 1, GetRowHeight(), MARGIN) + 2 * MARGIN};
}

void KxInPlaceFindToolbarWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    // Asked before the indent, because NeedsTwoRows adds the margins itself. A width taken
    // afterwards could give another answer than GetPreferredSize and not fit the height.
    const bool bTwoRows = NeedsTwoRows(pLayout->GetWidthFraction(1, true));
    pLayout->IndentAll(MARGIN);
    CLayoutHelper row = bTwoRows ? pLayout->SplitTop(GetRowHeight(), MARGIN) : *pLayout;
    // In one row this is the same object as row, so the buttons follow the field and use up its
    // space. In two rows they take from the lower part, and the space after the field is left to
    // the status text.
    CLayoutHelper& buttons = bTwoRows ? *pLayout : row;

    PlaceControlLeft(m_closeButton, row, -1, PLACE_FILL);
    const int nLabel = GetEditLabelWidth();
    const int nTaken = nLabel + GetSpacing(1) + (bTwoRows ? 0 : GetSearchButtonsWidth()) + ScaleForDPI(STATUS_WIDTH);
    // The field gets what the others leave, within its limits. At 100 % scaling, with 700 pixels
    // left in a single row, a label of 30, spacing of 5 and buttons of 300, nTaken is 490 and the
    // field 210 wide; with 800 pixels it stops at 220.
    const int nEdit =
        std::clamp(row.GetWidthFraction(1, true) - nTaken, ScaleForDPI(SHORTEST_EDIT_WIDTH), ScaleForDPI(EDIT_WIDTH));
    SetControlRect(m_findEdit, row.TakeFromLeft(nLabel + nEdit, -1, GetSpacing(1)), true);
    PlaceControlLeft(m_nextButton, buttons, -1, PLACE_FILL);
    PlaceControlLeft(m_previousButton, buttons, -1, PLACE_FILL);
    PlaceControlLeft(m_allButton, buttons, -1, PLACE_FILL);
    // Placed last, since it gets whatever the other controls have left. If two lines need 30
    // pixels and a row has 24, the text reaches 3 pixels beyond the row above and below.
    KxRect status = row.GetRemainingRect();
    const int nMore = std::max(GetTextLinesHeight(2) - GetRowHeight(), 0);   // at most empty space between the lines
    status.top -= nMore / 2;
    status.bottom += nMore / 2;
    SetControlRect(m_statusText, status, true);
}

bool KxInPlaceFindToolbarWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    IKxSkinElement* pElement = KxTools::GetSkinPart(L"List", L"InPlaceFindToolbar");
    // The background covers the whole client area and goes first, as the controls are drawn over
    // it. Without a skin element they are drawn alone.
    if (pElement)
        pElement->Draw(pBuffer->GetImage(), GetClientRect(), 0);
    DrawControls(pBuffer, rect, pointer);
    return true;
}

void KxInPlaceFindToolbarWnd::OnCloseClick()
{
    // The owner's layout may remove this bar during the call, so no member should be used after
    // it.
    m_pOwner->ShowFindBar(false);
}

void KxInPlaceFindToolbarWnd::OnFindNextClick()
{
    m_pOwner->Find(KxFindDirection::Next);
}

void KxInPlaceFindToolbarWnd::OnFindPreviousClick()
{
    m_pOwner->Find(KxFindDirection::Previous);
}

void KxInPlaceFindToolbarWnd::OnFindAllClick()
{
    m_pOwner->Find(KxFindDirection::All);
}

void KxInPlaceFindToolbarWnd::OnFindTextChange()
{
    // The owner searches for its own copy of the text, so that has to be set before Find.
    m_pOwner->SetFindText(m_findEdit->GetWindowText());
    m_pOwner->Find(KxFindDirection::TextChanged);
}

void KxInPlaceFindToolbarWnd::SetStatusText(const KxString& text)
{
    m_statusText.SetWindowText(text);
}

void KxInPlaceFindToolbarWnd::FocusFindEdit()
{
    // The field is created in OnInitialize, so this can only be called once the bar has been
    // initialized.
    m_findEdit->SetFocus();
}
