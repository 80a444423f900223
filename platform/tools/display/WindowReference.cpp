#include "interfaces/KxWndPtr.h"
#include "platform/tools/Tools.h"

// This library stands for no foreign windows: a reference to one is empty.
void KxWndPtr::AttachHandle(unsigned long nWindow, bool bFlag)
{
    IKxDisplayService* service = nWindow ? Tools::Get().GetDisplayService(true) : nullptr;
    KxWnd* known = service ? service->GetWindowRegistry(true)->Find(nWindow, bFlag) : nullptr;
    Attach(known && known->GetState() != KxWndState::Wrapper ? known : nullptr);
}
