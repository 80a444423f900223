/*
 * Keeps a list of member functions that listen to a window and calls those whose kind and number
 * fit. Notify and HandleMessageCallbacks pack their arguments into one KxCallbackParams, and
 * InvokeCallbacks passes it to the fitting entries in the order in which they were added. Results
 * and the count of calls come back in the same object.
 */
#include "KxCoreLib/UI/KxCallbackWnd.h"

void KxCallbackHandler::Call(KxCallbackWnd* pOwner, KxCallbackParams& params) const
{
    // The constructors fill one pointer each. Only the message form stores its return value; a
    // handler that takes the params can write m_nResult itself.
    if (m_pPlain)
        (pOwner->*m_pPlain)();
    else if (m_pWithParams)
        (pOwner->*m_pWithParams)(params);
    else if (m_pMessage)
        params.m_nResult = (pOwner->*m_pMessage)(params.m_wParam, params.m_lParam);
}

void KxCallbackWnd::AddNotifyCallback(KxCallbackWnd* pOwner, uint32_t nCode, const KxCallbackHandler& handler)
{
    m_callbacks.Add(new KxCallbackInformation{false, nCode, pOwner, handler});
}

void KxCallbackWnd::AddMessageCallback(uint32_t nMessage, const KxCallbackHandler& handler)
{
    // Message number 0 is ignored without notice.
    if (nMessage)
        m_callbacks.Add(new KxCallbackInformation{true, nMessage, this, handler});
}

void KxCallbackWnd::RemoveAllCallbacks()
{
    m_callbacks.RemoveAll();
}

void KxCallbackWnd::Notify(uint32_t nCode, bool bFlag, uint64_t nParameter)
{
    if (m_callbacks.IsEmpty())
        return;
    KxCallbackParams params;
    params.m_pWindow = this;
    params.m_nCode = nCode;
    params.m_bFlag = bFlag;
    params.m_nParameter = nParameter;
    InvokeCallbacks(&params);
}

bool KxCallbackWnd::HandleMessageCallbacks(uint32_t nMessage, uint64_t wParam, uint64_t lParam, int64_t* pResult)
{
    if (m_callbacks.IsEmpty())
        return false;
    KxCallbackParams params;
    params.m_pWindow = this;
    params.m_bMessage = true;
    params.m_nMessage = nMessage;
    params.m_wParam = wParam;
    params.m_lParam = lParam;
    // This window may be gone afterwards, so only the local params are read. If several handlers
    // ran, the last result written counts.
    InvokeCallbacks(&params);
    *pResult = params.m_nResult;
    return params.m_nHandled > 0;
}

void KxCallbackWnd::InvokeCallbacks(KxCallbackParams* pParams)
{
    const uint32_t nNumber = pParams->m_bMessage ? pParams->m_nMessage : pParams->m_nCode;
    // The count is read anew on each round, so a callback added by a handler can still run in this
    // pass.
    KxWndDeleteProbe probe(this);
    // A handler may add and remove callbacks, and delete this window.
    for (int n = 0; probe.IsWindow() && n < m_callbacks.GetCount(); n++)
    {
        const KxCallbackInformation* pInfo = m_callbacks[n];
        if (pInfo->m_bMessage != pParams->m_bMessage || pInfo->m_nNumber != nNumber)
            continue;
        auto* pOwner = static_cast<KxCallbackWnd*>(pInfo->m_owner.Get());
        // An owner that has been deleted is skipped. For notifications it must also be created and
        // have its callbacks enabled.
        if (!pOwner || (!pInfo->m_bMessage && !(pOwner->m_bCallbacksEnabled && pOwner->IsCreated(true))))
            continue;
        // Copied because the handler may remove the callbacks, which frees pInfo while the call is
        // still running.
        const KxCallbackHandler handler = pInfo->m_handler;
        handler.Call(pOwner, *pParams);
        pParams->m_nHandled++;
    }
}
