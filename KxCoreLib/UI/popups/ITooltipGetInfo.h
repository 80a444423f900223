#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

// Tells whether the pointer is still over the same thing.
struct KxTooltipItem
{
    intptr_t m_nId = 0;
    int m_nIndex = -1;
    uint32_t m_nHash = 0;   // of the text, case-sensitive

    bool operator==(const KxTooltipItem& other) const = default;
};

// Where a tooltip window gets what it shows: by default one text and one picture for the whole window. Windows with
// items derive from it. Everything runs on the window's thread except GetTooltipTextInThread.
class ITooltipGetInfo
{
public:
    ITooltipGetInfo() = default;
    ITooltipGetInfo(const ITooltipGetInfo&) = delete;
    ITooltipGetInfo& operator=(const ITooltipGetInfo&) = delete;
    virtual ~ITooltipGetInfo();

    virtual KxTooltipItem GetTooltipItem(const KxPoint& point);
    // With bUseThread the rest comes from GetTooltipTextInThread. Custom content is drawn beside the text.
    virtual bool GetTooltipText(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom,
                                bool& bUseThread);
    virtual bool GetTooltipTextInThread(const KxTooltipItem& item, KxString& text, KxOwnedPtr<IKxImage>& custom);
    virtual int GetTooltipDelay(const KxTooltipItem& item);   // -1: the tooltip's own
    virtual void AdjustTooltipRect(const KxTooltipItem& item, KxRect& rect);
    virtual KxRect GetTooltipExcludeRect(const KxTooltipItem& item, const KxPoint& point);   // stays uncovered
    virtual bool HasTooltipShadow();

    KxString m_strTooltipText;
    KxOwnedPtr<IKxImage> m_pTooltipCustom;
    bool m_bTooltipShadow = false;
    KxPoint m_ptTooltipPos{-1, -1};   // on the screen; (-1, -1): beside the pointer
};
