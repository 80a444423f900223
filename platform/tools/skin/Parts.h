#pragma once

#include "interfaces/KxGeometry.h"

#include <span>

class Canvas;

// A part of the skin: its names, its states and the code that draws one of them into a rectangle of any size.
struct Part
{
    const wchar_t* m_pSection;
    const wchar_t* m_pItem;
    int m_nStates;
    KxSize m_size;    // design size; with m_bTextHigh the height is added to a line of text
    bool m_bOpaque;   // leaves no pixel of its rectangle transparent
    bool m_bTextHigh;
    void (*m_pDraw)(Canvas& canvas, int nState);
};

std::span<const Part> GetParts();

// The small icons, 16 x 16 each: "Checked", "GrayedCheck", "Unchecked", "Lock".
constexpr const wchar_t* ICON_NAMES[] = {L"Unchecked", L"Checked", L"GrayedCheck", L"Lock"};
void DrawIcon(Canvas& canvas, int nIcon);
