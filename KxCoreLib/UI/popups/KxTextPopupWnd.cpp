/*
 * Runs one text through a modal dialog. DoModal stores its arguments before the base run, because
 * the edit control is built only in OnInitialize and is filled from those members. OnOK reads the
 * control back into m_strText before the base class acts on it, so after a cancel GetText still
 * gives the text that was passed in.
 */
#include "KxCoreLib/UI/popups/KxTextPopupWnd.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"

KxTextPopupWnd::KxTextPopupWnd() = default;

KxTextPopupWnd::~KxTextPopupWnd() = default;

int KxTextPopupWnd::DoModal(const KxString& text, int nMode, const KxString& title, KxSize clientSize)
{
    m_strText = text;
    m_nTextMode = nMode;
    m_strTitle = title;
    m_szClient = clientSize;
    return KxPopupWnd::DoModal({});
}

void KxTextPopupWnd::OnInitialize()
{
    KxOkCancelPopupWnd::OnInitialize();
    m_editText = CreateEditCtrl({});
    m_editText->m_bMultiLine = true;
    m_editText->m_bSelectAllOnFocus = false;   // the caret stays where the user left it
    m_editText->m_nReadOnly = m_nTextMode == READ ? KxEditCtrl::READ_ONLY : KxEditCtrl::WRITABLE;
    m_editText->SetText(m_strText, KxEditCtrl::SILENT, false);
    // m_szClient is in unscaled units, so it is scaled before the window's frame is added.
    KxSize client = m_szClient;
    ScaleSizeForDPI(&client);
    m_preferredSize = CalcWindowSize(client);
}

void KxTextPopupWnd::OnSize(CLayoutHelper* pLayout)
{
    KxOkCancelPopupWnd::OnSize(pLayout);
    PlaceControlFill(m_editText, *pLayout);
    // Only the first layout moves focus and caret; a later resize must not disturb the user's
    // editing.
    if (GetLayoutCount() != 0 || m_nTextMode == READ)
        return;
    m_editText->SetFocus();
    m_editText->MoveCaretToStart();
}

int64_t KxTextPopupWnd::OnKeyDown(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    if (nKey != KEY_RETURN || !IsKeyDown(KEY_SHIFT))
        return KxOkCancelPopupWnd::OnKeyDown(nKey, nRepeat, nFlags);
    OnOK();   // and no line break: the text does not get this key
    return 0;
}

void KxTextPopupWnd::OnOK()
{
    m_strText = m_editText->GetWindowText();
    KxOkCancelPopupWnd::OnOK();
}
