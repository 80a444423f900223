#pragma once

#include "KxCoreLib/text/KxString.h"

#include <cstdint>

struct KxItemState;

enum KxReportScrollbarMode : int
{
    KXRB_AS_NEEDED = 1,
    KXRB_ALWAYS = 2,
    KXRB_NEVER = 3,
};

// What a cell may change in its row's colours.
struct KxReportCellFormat
{
    int m_nRow = -1;
    bool m_bHighlight = false;
    bool m_bFocused = true;
    uint32_t m_nTextColor = uint32_t(-1);   // -1: the row's
};

// Colours (0x00BBGGRR) and looks of a report control, from the skin. Where a cell is asked for, null means none.
struct KxReportCtrlColors
{
    void Load(bool bTree);   // a tree has colours of its own for some of these

    uint32_t GetTextColor(const KxReportCellFormat* pCell, const KxItemState& state) const;
    uint32_t GetRowBackgroundColor(int nIndex) const;
    uint32_t GetItemBackgroundColor(const KxReportCellFormat* pCell, const KxItemState& state) const;

    bool m_bAlternateRows = false;
    bool m_bDrawSelection = false;   // kept for its owners; nothing looks at it

    uint32_t m_nText = 0;
    uint32_t m_nHighlightText = 0;
    uint32_t m_nHighlightSelectedText = 0;
    uint32_t m_nSelectedText = 0;
    uint32_t m_nHotText = 0;
    uint32_t m_nDisabledText = 0;
    uint32_t m_nBackground = 0;
    uint32_t m_nSelectedBackground = 0;
    uint32_t m_nAlternateBackground = 0;
    uint32_t m_nHotBackground = 0;
    uint32_t m_nHighlightBackground = 0;
    uint32_t m_nDisabledBackground = 0;
    uint32_t m_nGridLine = 0;
    uint32_t m_nFrame = 0;

    int m_nHScrollbarMode = KXRB_AS_NEEDED;
    int m_nVScrollbarMode = KXRB_AS_NEEDED;
    KxString m_section{L"List"};
    KxString m_selectionItem{L"Selection"};
};
