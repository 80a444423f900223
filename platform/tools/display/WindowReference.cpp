#include "interfaces/KxWndPtr.h"
#include "platform/tools/Tools.h"

// This library stands for no foreign windows: a reference to one is empty.
void KxWndPtr::AttachHandle(unsigned long nWindow, bool bFlag)
{
    IKxDisplayService* pService = nWindow ? Tools::Get().GetDisplayService(true) : nullptr;
    KxWnd* pKnown = pService ? pService->GetWindowRegistry(true)->Find(nWindow, bFlag) : nullptr;
    Attach(pKnown && pKnown->GetState() != KxWndState::Wrapper ? pKnown : nullptr);
}
