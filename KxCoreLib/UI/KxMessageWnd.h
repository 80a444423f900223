/*
 * Adds message handling to KxBasicWnd: OnMessage records a message and WindowProc answers it,
 * while derived classes step in by overriding the virtual handlers. The defaults here are neutral,
 * mostly 0 or false.
 */
#pragma once

#include "KxCoreLib/UI/KxBasicWnd.h"

// A top-level window that receives messages: it is registered for its X window and keeps the message that it handles.
class KxMessageWnd : public KxBasicWnd
{
public:
    // Starts without an X window; SetHandle supplies one later.
    KxMessageWnd() : KxBasicWnd(0) {}
    ~KxMessageWnd() override;

    int64_t Default() override { return 0; }
    int64_t OnMessage(uint32_t nMessage, uint64_t wParam, uint64_t lParam) override;
    bool OnCreate() override { return true; }
    int64_t OnClose() override;
    const char* GetClassName() override { return "KxMessageWnd"; }
    bool IsKindOf(const char* pClassName) override;
    void SetHandle(unsigned long nWindow) override;

    // 229
    virtual bool IsAttachable() { return false; }
    virtual bool IsReserved230() { return false; }
    virtual bool AttachHandle(unsigned long nWindow);
    virtual bool IsReserved232() { return false; }
    virtual bool IsReserved233() { return false; }
    virtual int64_t WindowProc(uint32_t nMessage, uint64_t wParam, uint64_t lParam);
    // Default returns 0 here, so this is false until a derived class overrides Default with
    // another result.
    virtual bool CallDefault() { return Default() != 0; }
    virtual bool OnSetCursor(const KxWndPtr& window, int nHitTest, uint32_t nMessage);

    static KxPoint PointFromLParam(uint64_t lParam);

protected:
    struct CMessage
    {
        uint32_t m_nMessage = 0;
        uint64_t m_wParam = 0;
        uint64_t m_lParam = 0;
    };
    // Holds zeros outside OnMessage, because the outermost call puts the initial value back.
    const CMessage& GetCurrentMessage() const { return m_current; }

private:
    CMessage m_current;   // while OnMessage runs
};
