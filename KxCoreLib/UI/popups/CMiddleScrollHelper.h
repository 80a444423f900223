#pragma once

#include "KxCoreLib/UI/KxSystemWnd.h"
#include "KxCoreLib/UI/popups/IMiddleScrollOwner.h"

// Scrolls its owner, faster the further the pointer is from where the middle button went down. A window that nobody
// sees holds the pointer meanwhile; it owns and deletes itself.
class CMiddleScrollHelper : public KxSystemWnd
{
public:
    enum Directions : unsigned
    {
        VERTICAL = 1,
        HORIZONTAL = 2,
    };

    // Goes on until a button is pressed, or released after scrolling. The start is a screen point, the interval in ms.
    static void Start(IMiddleScrollOwner* pOwner, const KxWndPtr& owner, KxPoint start, int nDivisor, int nInterval,
                      unsigned nDirections);
    static bool IsActive() { return s_pActive != nullptr; }
    static void Stop() { s_pActive->End(); }

    int64_t OnTimer(uint32_t nId) override;
    void OnPaint(const KxDrawTarget* /*pTarget*/, KxRect /*rect*/) override {}
    int64_t OnLButtonDown(const KxPoint& /*point*/) override { return End(); }
    int64_t OnLButtonUp(const KxPoint& /*point*/) override { return EndAfterScrolling(); }
    int64_t OnMButtonDown(const KxPoint& /*point*/) override { return End(); }
    int64_t OnMButtonUp(const KxPoint& /*point*/) override { return EndAfterScrolling(); }
    int64_t OnRButtonDown(const KxPoint& /*point*/) override { return End(); }
    int64_t OnRButtonUp(const KxPoint& /*point*/) override { return EndAfterScrolling(); }
    int64_t OnXButtonDown(const KxPoint& /*point*/, int /*nButton*/) override { return End(); }
    int64_t OnXButtonUp(const KxPoint& /*point*/, int /*nButton*/) override { return EndAfterScrolling(); }
    void OnAfterDestroy() override;

private:
    CMiddleScrollHelper(IMiddleScrollOwner* pOwner, const KxWndPtr& owner, KxPoint start, int nDivisor,
                        unsigned nDirections);

    bool CatchPointer();
    KxSize GetStep();
    int64_t End();
    int64_t EndAfterScrolling();

    static CMiddleScrollHelper* s_pActive;   // there is one pointer

    IMiddleScrollOwner* m_pOwner;
    bool m_bScrolled = false;   // from then on releasing a button ends the mode
    KxPoint m_ptStart;
    KxWndPtr m_wndOwner;
    unsigned m_nDirections;
    int m_nDivisor;
};
