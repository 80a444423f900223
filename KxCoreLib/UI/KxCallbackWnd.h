#pragma once

#include "KxCoreLib/UI/KxCompositeWnd.h"

class KxCallbackWnd;

// What a callback is told. A notification fills code, flag and parameter, a message the three after them.
struct KxCallbackParams
{
    KxCallbackWnd* m_pWindow = nullptr;   // that notifies or receives
    bool m_bMessage = false;
    bool m_bFlag = false;
    uint32_t m_nCode = 0;
    uint64_t m_nParameter = 0;
    uint32_t m_nMessage = 0;
    uint64_t m_wParam = 0;
    uint64_t m_lParam = 0;
    int m_nHandled = 0;
    int64_t m_nResult = 0;
};

// A member function of the window that listens, in one of three forms.
class KxCallbackHandler
{
public:
    template <class T>
    KxCallbackHandler(void (T::*pHandler)()) : m_pPlain(static_cast<Plain>(pHandler))
    {
    }
    template <class T>
    KxCallbackHandler(void (T::*pHandler)(KxCallbackParams&)) : m_pWithParams(static_cast<WithParams>(pHandler))
    {
    }
    template <class T>
    KxCallbackHandler(int64_t (T::*pHandler)(uint64_t wParam, uint64_t lParam))
        : m_pMessage(static_cast<Message>(pHandler))
    {
    }

    void Call(KxCallbackWnd* pOwner, KxCallbackParams& params) const;

private:
    using Plain = void (KxCallbackWnd::*)();
    using WithParams = void (KxCallbackWnd::*)(KxCallbackParams&);
    using Message = int64_t (KxCallbackWnd::*)(uint64_t wParam, uint64_t lParam);

    Plain m_pPlain = nullptr;
    WithParams m_pWithParams = nullptr;
    Message m_pMessage = nullptr;
};

// A window whose owner can listen to it: to the notifications of a control, and to messages before the window handles
// them itself. A handler may delete the window.
class KxCallbackWnd : public KxCompositeWnd
{
public:
    virtual void Notify(uint32_t nCode, bool bFlag = false, uint64_t nParameter = 0);
    // True when a handler ran; *pResult is then its answer.
    virtual bool HandleMessageCallbacks(uint32_t nMessage, uint64_t wParam, uint64_t lParam, int64_t* pResult);
    virtual void InvokeCallbacks(KxCallbackParams* pParams);

    void AddNotifyCallback(KxCallbackWnd* pOwner, uint32_t nCode, const KxCallbackHandler& handler);
    void AddMessageCallback(uint32_t nMessage, const KxCallbackHandler& handler);   // of this window's own class
    void RemoveAllCallbacks();

protected:
    bool m_bCallbacksEnabled = true;   // as an owner it hears notifications

private:
    struct KxCallbackInformation
    {
        bool m_bMessage;
        uint32_t m_nNumber;   // message or notification code
        KxWndPtr m_owner;
        KxCallbackHandler m_handler;
    };

    KxOwnedPtrArray<KxCallbackInformation> m_callbacks;
};
