/*
 * Keeps the basic state of the text half: its tokens, the bold font it owns and the optional spell
 * checker. The window is reached through GetWnd, which answers null in the base class, so it is
 * tested before use.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlTextToken.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"

KxEditCtrlData::KxEditCtrlData() : m_layout(this), m_selection(this) {}

KxEditCtrlData::~KxEditCtrlData()
{
    if (m_pBoldFont)
        m_pBoldFont->Release();
}

void KxEditCtrlData::OnSpellCheckerChanged()
{
    m_layout.ForgetSizes();   // all marks are made anew
    if (KxEditCtrl* pWindow = GetWnd())
        pWindow->RecalcLayout(false);
}

bool KxEditCtrlData::IsEnabled()
{
    KxEditCtrl* pWindow = GetWnd();
    return pWindow && pWindow->IsWindowEnabled(false);
}

bool KxEditCtrlData::IsWritable()
{
    return m_nReadOnly == WRITABLE && IsEnabled();
}

bool KxEditCtrlData::OnEnter()
{
    if (KxEditCtrl* pWindow = GetWnd())
        pWindow->Notify(NOTIFY_ACCEPTED);
    return true;
}

KxEditCtrlToken* KxEditCtrlData::CreateTextToken(const KxString& text)
{
    return new KxEditCtrlTextToken(this, text);
}

KxEditCtrlToken* KxEditCtrlData::GetToken(int nIndex) const
{
    // Out of range gives null, so an index of -1 for "none" may be passed.
    return nIndex >= 0 && nIndex < m_tokens.GetCount() ? m_tokens[nIndex] : nullptr;
}

bool KxEditCtrlData::RemoveToken(int nIndex)
{
    if (!GetToken(nIndex))
        return false;
    // Selection and layout are not adjusted here; that is left to the caller.
    m_tokens.RemoveAt(nIndex);
    return true;
}

bool KxEditCtrlData::IsEmpty() const
{
    // A single empty token counts as empty too, since taking the focus may add one for the caret.
    return m_tokens.IsEmpty() || (m_tokens.GetCount() == 1 && m_tokens[0]->IsEmpty());
}

int KxEditCtrlData::GetFontHeight()
{
    IKxFont* pFont = GetFont();
    return pFont ? pFont->GetLineHeight() : 0;
}

void KxEditCtrlData::EnableSpellCheck(bool bEnable)
{
    if (!bEnable)
        m_pSpellChecker.Reset();
    else if (!m_pSpellChecker)
    {
        // Enabling twice keeps the checker that is there.
        m_pSpellChecker.Set(KxTools::CreateSpellChecker(), KxOwnedPtr<ISpellChecker>::OWNED);
        if (m_pSpellChecker)
            m_pSpellChecker->SetCallback(0, this);
    }
}
