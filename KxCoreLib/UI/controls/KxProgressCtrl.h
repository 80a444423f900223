/*
 * Declares a progress bar whose range, position and skin part names are all it stores; the filled
 * share is worked out when needed.
 */
#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"

// A bar that is filled up to its position.
class KxProgressCtrl : public KxControlWnd
{
public:
    KxProgressCtrl();
    ~KxProgressCtrl() override;

    void SetRange(int nMinimum, int nMaximum);
    void SetPos(int nPosition);
    double GetFraction() const;

    struct CBarRects
    {
        KxRect m_back;
        // Shares its left edge with m_back and ends where the filled share does.
        KxRect m_front;
    };
    CBarRects GetBarRects(const KxRect& rect) const;

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;

private:
    int m_nMinimum = 0;
    int m_nMaximum = 100;
    // SetRange() and SetPos() limit it to the range.
    int m_nPosition = 0;
    KxString m_frontSection{L"ProgressBar"};
    KxString m_frontItem{L"Front"};
    KxString m_backSection{L"ProgressBar"};
    KxString m_backItem{L"Back"};
};
