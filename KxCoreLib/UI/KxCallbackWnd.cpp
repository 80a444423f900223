#include "KxCoreLib/UI/KxCallbackWnd.h"

KxCallbackWnd::~KxCallbackWnd() {}

void KxCallbackWnd::Notify(uint32_t /*nCode*/, bool /*bFlag*/, uint64_t /*nParameter*/) {}

bool KxCallbackWnd::HandleMessageCallbacks(uint32_t /*nMessage*/, uint64_t /*wParam*/, uint64_t /*lParam*/,
                                           int64_t* /*pResult*/)
{
    return false;
}

void KxCallbackWnd::InvokeCallbacks(KxCallbackParams* /*pParams*/) {}

void KxCallbackWnd::AddNotifyCallback(KxCallbackWnd* /*pOwner*/, uint32_t /*nCode*/,
                                      const KxCallbackHandler& /*handler*/)
{
}

void KxCallbackWnd::AddMessageCallback(uint32_t /*nMessage*/, const KxCallbackHandler& /*handler*/) {}

void KxCallbackWnd::RemoveAllCallbacks() {}
