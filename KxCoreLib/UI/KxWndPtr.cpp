#include "interfaces/KxWndPtr.h"

#include "KxCoreLib/UI/KxBasicWnd.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"

void KxWndPtr::AttachHandle(unsigned long nWindow, bool bFlag)
{
    if (nWindow && nWindow == GetHandle())
        return;
    IKxDisplayService* pService = nWindow ? KxTools::GetDisplayService() : nullptr;
    IKxWindowRegistry* pRegistry = pService ? pService->GetWindowRegistry(true) : nullptr;
    KxWnd* pKnown = pRegistry ? pRegistry->Find(nWindow, bFlag) : nullptr;
    if (pKnown && pKnown->GetState() != KxWndState::Wrapper)
    {
        Attach(pKnown);
        return;
    }
    Release();
    if (!nWindow)
        return;
    m_pWindow = new KxBasicWnd(nWindow);
    m_mode = Mode::Wrapper;
}

KxString KxWndPtr::GetWindowText() const
{
    return m_pWindow ? m_pWindow->GetWindowText() : KxString();
}
