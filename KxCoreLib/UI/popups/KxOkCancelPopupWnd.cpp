/*
 * Puts a row of buttons under a popup's content and ends the dialog through them. OnInitialize
 * asks the virtual Has methods which buttons to make; those left out stay invalid and the later
 * steps skip them. CalcWindowSize adds the room for the row that OnSize then takes from the
 * bottom. Clicks on OK and Cancel, the posted messages and the window manager's request all arrive
 * at OnOK or OnCancel, which close the popup with their result.
 */
#include "KxCoreLib/UI/popups/KxOkCancelPopupWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>

static constexpr int SEPARATOR_HEIGHT = 2;

KxOkCancelPopupWnd::KxOkCancelPopupWnd() = default;

KxOkCancelPopupWnd::~KxOkCancelPopupWnd() = default;

bool KxOkCancelPopupWnd::IsKindOf(const char* pClassName)
{
    // The string_view makes this a comparison of characters and not of addresses.
    return pClassName == std::string_view("KxOkCancelPopupWnd") || KxPopupWnd::IsKindOf(pClassName);
}

void KxOkCancelPopupWnd::OnInitialize()
{
    KxPopupWnd::OnInitialize();
    const auto createButton = [this](bool bWanted, KxTypedWndPtr<KxButton>& button, const KxCallbackHandler& handler)
    {
        if (!bWanted)
            return;
        button = CreateButton({});
        if (button.IsValid())
            button->AddNotifyCallback(this, NOTIFY_CLICKED, handler);
    };
    // The choice is made once: m_bNoOK and m_bDoneMode have to be set before this point to decide
    // which buttons exist.
    createButton(HasOKButton(), m_btnOK, &KxOkCancelPopupWnd::OnOKButton);
    createButton(HasCancelButton(), m_btnCancel, &KxOkCancelPopupWnd::OnCancelButton);
    createButton(HasApplyButton(), m_btnApply, &KxOkCancelPopupWnd::OnApplyButton);
    createButton(HasHelpButton(), m_btnHelp, &KxOkCancelPopupWnd::OnHelpButton);
    createButton(HasLeftButton(), m_btnLeft, &KxOkCancelPopupWnd::OnLeftButton);
    if (HasSeparator())
        m_wndSeparator = CreateBlankStatic();
    UpdateButtonCaptions();
    if (m_btnOK.IsValid())
        m_btnOK->SetFocus();
}

// Captions

void KxOkCancelPopupWnd::SetButtonCaption(int nId, const KxString& text)
{
    // A caption that is set before the buttons exist waits in the map until OnInitialize updates
    // them.
    m_mapCaptions.SetAt(nId, text);
    UpdateButtonCaptions();
}

void KxOkCancelPopupWnd::UpdateButtonCaptions()
{
    const auto update = [this](const KxTypedWndPtr<KxButton>& button, int nId, const wchar_t* pUsual)
    {
        if (!button.IsValid())
            return;
        const auto* pOwn = m_mapCaptions.Lookup(nId);
        // A caption from the map is shown as it is; only the usual ones are translated.
        button->SetWindowText(pOwn ? pOwn->m_value : Translate(pUsual));
    };
    update(m_btnOK, OK, m_bDoneMode ? L"Done" : L"OK");
    update(m_btnCancel, CANCEL, L"Cancel");
    update(m_btnApply, APPLY, L"Apply");
    update(m_btnHelp, HELP, L"Help");
    update(m_btnLeft, LEFT, L"Left");
}

// Layout

KxSize KxOkCancelPopupWnd::CalcWindowSize(KxSize& size, bool bAddMargin, bool bScaleInput)
{
    KxSize window = KxPopupWnd::CalcWindowSize(size, bAddMargin, bScaleInput);
    // At a scale of 1 and with buttons 24 pixels high this adds 32 pixels, and the separator with
    // its two gaps another 18.
    window.cy += ScaleForDPI(8) + GetDefaultButtonHeight();
    if (HasSeparator())
        window.cy += ScaleForDPI(SEPARATOR_HEIGHT) + 2 * ScaleForDPI(8);
    return window;
}

void KxOkCancelPopupWnd::OnSize(CLayoutHelper* pLayout)
{
    KxPopupWnd::OnSize(pLayout);
    const int nSpacing = ScaleForDPI(8);
    pLayout->IndentAll(nSpacing);
    KxSize buttonSize{};
    // Apply and the left button have no part in the common size; LayoutButtons looks at their
    // widths separately.
    for (const KxTypedWndPtr<KxButton>* pButton : {&m_btnOK, &m_btnCancel, &m_btnHelp})
    {
        if (!pButton->IsValid())
            continue;
        const KxSize size = (*pButton)->GetPreferredSize({});
        buttonSize = {std::max(buttonSize.cx, size.cx), std::max(buttonSize.cy, size.cy)};
    }
    CLayoutHelper row = pLayout->SplitBottom(buttonSize.cy, nSpacing);
    if (m_wndBottomButtons.IsValid())
    {
        OnLayoutBottomButtonsWnd();
        PlaceControlFill(m_wndBottomButtons, row);
        // The buttons are hidden and not destroyed, so their members stay valid while the other
        // window has their place.
        for (const KxTypedWndPtr<KxButton>* pButton : {&m_btnOK, &m_btnCancel, &m_btnApply, &m_btnHelp, &m_btnLeft})
            if (pButton->IsValid())
                (*pButton)->Hide();
    }
    else
        LayoutButtons(&row, buttonSize);
    // Taken after the row, so the separator lies above it, and the rest of pLayout is left to
    // derived classes.
    if (m_wndSeparator.IsValid())
        m_wndSeparator->SetWindowPos(pLayout->TakeFromBottom(ScaleForDPI(SEPARATOR_HEIGHT), -1, nSpacing), 0, {});
}

// Left to right: the left button, a gap, Apply, OK, Cancel, Help.
void KxOkCancelPopupWnd::LayoutButtons(CLayoutHelper* pRow, KxSize buttonSize)
{
    const int nSpacing = ScaleForDPI(8);
    const auto placeRight = [&](const KxTypedWndPtr<KxButton>& button, int nWidth)
    {
        if (button.IsValid())
            SetControlRect(button, pRow->TakeFromRight(nWidth, -1, nSpacing), true);
    };
    // A button may be wider than the common width but not narrower: with 80 in common, Apply gets
    // 110 if it needs 110, and 80 if it needs 60.
    const auto getOwnWidth = [&](const KxTypedWndPtr<KxButton>& button)
    { return button.IsValid() ? std::max(buttonSize.cx, GetControlWidth(button)) : 0; };
    // Room is taken from the right edge inwards, so Help, the outermost, comes first. The left
    // button is placed before OK and Apply take their share.
    placeRight(m_btnHelp, buttonSize.cx);
    placeRight(m_btnCancel, buttonSize.cx);
    if (m_btnLeft.IsValid())
        PlaceControlLeft(m_btnLeft, *pRow, -1, PLACE_FILL);
    placeRight(m_btnOK, getOwnWidth(m_btnOK));
    placeRight(m_btnApply, getOwnWidth(m_btnApply));
    OnLayoutButtonsDone(pRow, buttonSize);
}

void KxOkCancelPopupWnd::SetBottomButtonsWnd(const KxTypedWndPtr<KxPopupBottomButtonsWnd>& window, bool bRelayout)
{
    if (window == m_wndBottomButtons)
        return;
    if (m_wndBottomButtons.IsValid())
    {
        // The old window goes back while its former parent is still known; the member is
        // overwritten below.
        m_wndBottomButtons->SetParent(m_wndBottomButtonsParent);
        RemoveControl(m_wndBottomButtons, false);
    }
    m_wndBottomButtons = window;
    // Read before SetParent, after which the answer would be this dialog.
    m_wndBottomButtonsParent = window.IsValid() ? window->GetParent() : KxWndPtr();
    if (window.IsValid())
    {
        window->SetParent(this);
        AddControl(window, false);
    }
    if (bRelayout)
        RecalcLayout(false);
}

// Ending

void KxOkCancelPopupWnd::OnOK()
{
    ClosePopup(RESULT_OK, false);
}

void KxOkCancelPopupWnd::OnCancel()
{
    ClosePopup(RESULT_CANCEL, false);
}

void KxOkCancelPopupWnd::TriggerOK(bool bPost)
{
    // When posted, the dialog ends from WindowProc after the current handler has returned.
    // Otherwise the window may be gone when this call returns.
    if (bPost)
        PostMessage(MESSAGE_OK, 0, 0);
    else
        OnOK();
}

void KxOkCancelPopupWnd::TriggerCancel(bool bPost)
{
    if (bPost)
        PostMessage(MESSAGE_CANCEL, 0, 0);
    else
        OnCancel();
}

int64_t KxOkCancelPopupWnd::OnClose()
{
    // The window manager asks also while another dialog of ours waits for an answer.
    if (!IsWindowEnabled(false))
        return 0;
    // There is no Cancel button in this mode, so closing the window counts as Done.
    if (m_bDoneMode)
        OnOK();
    else
        OnCancel();
    return 0;
}

int64_t KxOkCancelPopupWnd::WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam)
{
    if (nMessage != MESSAGE_OK && nMessage != MESSAGE_CANCEL)
        return KxPopupWnd::WindowProc(nMessage, wParam, lParam);
    if (nMessage == MESSAGE_OK)
        OnOK();
    else
        OnCancel();
    return 1;
}
