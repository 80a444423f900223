#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class CGDIBuffer;
class IKxImage;

// What many controls draw alike: by the skin where it has the part, by the numbered colours otherwise. Without a skin
// service the functions that draw answer false. Colours are 0x00BBGGRR.
constexpr uint32_t SKIN_DEFAULT_COLOR = uint32_t(-1);

struct KxItemState
{
    bool m_bSelected = false;
    bool m_bFocused = false;
    bool m_bHot = false;
    bool m_bDisabled = false;
};

struct KxItemColors
{
    uint32_t m_nNormal = SKIN_DEFAULT_COLOR;
    uint32_t m_nSelected = SKIN_DEFAULT_COLOR;
    uint32_t m_nInactiveSelection = SKIN_DEFAULT_COLOR;
    uint32_t m_nHot = SKIN_DEFAULT_COLOR;
    uint32_t m_nDisabled = SKIN_DEFAULT_COLOR;
};

bool DrawSkinItemBackground(IKxImage* pImage, const KxRect& rect, const KxItemState& state, const KxItemColors& colors,
                            const wchar_t* pSection, const wchar_t* pItem, bool bFillBackground);

struct KxEditColors
{
    uint32_t m_nText;
    uint32_t m_nBackground;
    int m_nState;   // of the skin's part
};

KxEditColors GetEditColours(bool bEnabled, bool bFocused, bool bHot);

struct KxEditFrameStyle
{
    bool m_bComboBox = false;
    bool m_bEnabled = true;
    bool m_bFocused = false;
    bool m_bHot = false;
    bool m_bArrow = false;
    bool m_bFormatFlag = false;
    bool m_bAlternate = false;
};

bool DrawEditFrame(CGDIBuffer* pBuffer, const KxRect& rect, const KxString& text, const KxEditFrameStyle& style);

void DrawEtchedLine(IKxImage* pImage, int nLeft, int nRight, const KxRect& row);   // in the middle of the row

int GetComboBoxArrowWidth();
KxRect GetEditTextMargins();
// With bMinimum at least as large as every button is.
KxSize GetButtonSize(const KxString& text, bool bMinimum, const wchar_t* pSection, const wchar_t* pItem);
KxRect GetGroupboxBorders();
