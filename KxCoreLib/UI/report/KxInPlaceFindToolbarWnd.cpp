#include "KxCoreLib/UI/report/KxInPlaceFindToolbarWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/report/KxInPlaceFindReportCtrl.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>

static constexpr int MARGIN = 4;   // pixels
static constexpr int EDIT_WIDTH = 220;

KxInPlaceFindToolbarWnd::KxInPlaceFindToolbarWnd(KxInPlaceFindReportCtrl* pOwner) : m_pOwner(pOwner) {}

void KxInPlaceFindToolbarWnd::OnInitialize()
{
    KxControlWnd::OnInitialize();
    m_wndClose = CreateButton(Translate(L"Close"));
    m_wndFind = CreateEditCtrl(m_pOwner->GetFindText());
    CreateAttachedLabel(m_wndFind, Translate(L"Find:"), LABEL_LEFT);
    m_wndFindNext = CreateButton(Translate(L"Find Next (F3)"));
    m_wndFindPrevious = CreateButton(Translate(L"Find Previous"));
    m_wndFindAll = CreateButton(Translate(L"Find All"));
    m_wndStatus = CreateStatic({});

    m_wndClose->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnCloseClick);
    m_wndFindNext->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnFindNextClick);
    m_wndFindPrevious->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnFindPreviousClick);
    m_wndFindAll->AddNotifyCallback(this, NOTIFY_CLICKED, &KxInPlaceFindToolbarWnd::OnFindAllClick);
    m_wndFind->AddNotifyCallback(this, NOTIFY_TEXT_CHANGED, &KxInPlaceFindToolbarWnd::OnFindTextChange);
}

KxSize KxInPlaceFindToolbarWnd::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    return {-1, std::max(GetTextBoxHeight(1), GetDefaultButtonHeight()) + 2 * MARGIN};
}

void KxInPlaceFindToolbarWnd::OnSize(CLayoutHelper* pLayout)
{
    KxControlWnd::OnSize(pLayout);
    pLayout->IndentAll(MARGIN);
    PlaceControlLeft(m_wndClose, *pLayout, -1, PLACE_FILL);
    const int nLabel = GetControlWidth(m_wndFind) - KxLayoutWnd::GetControlWidth(m_wndFind);
    SetControlRect(m_wndFind, pLayout->TakeFromLeft(nLabel + ScaleForDPI(EDIT_WIDTH), -1, GetSpacing(1)), true);
    PlaceControlLeft(m_wndFindNext, *pLayout, -1, PLACE_FILL);
    PlaceControlLeft(m_wndFindPrevious, *pLayout, -1, PLACE_FILL);
    PlaceControlLeft(m_wndFindAll, *pLayout, -1, PLACE_FILL);
    PlaceControlFill(m_wndStatus, *pLayout);
}

bool KxInPlaceFindToolbarWnd::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    IKxSkinElement* pElement = pSkin ? pSkin->GetElement(L"List", L"InPlaceFindToolbar", 1) : nullptr;
    if (pElement && pElement->Exists())
        pElement->Draw(pBuffer->GetImage(), GetClientRect(), 0);
    DrawControls(pBuffer, rect, pointer);
    return true;
}

void KxInPlaceFindToolbarWnd::OnCloseClick()
{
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
    m_pOwner->SetFindText(m_wndFind->GetWindowText());
    m_pOwner->Find(KxFindDirection::TextChanged);
}

void KxInPlaceFindToolbarWnd::SetStatusText(const KxString& text)
{
    m_wndStatus.SetWindowText(text);
}

void KxInPlaceFindToolbarWnd::FocusFindEdit()
{
    m_wndFind->SetFocus();
}
