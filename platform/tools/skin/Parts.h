#pragma once

#include "interfaces/KxGeometry.h"

#include <span>

class Canvas;

// A part of the skin: its names, its states and the code that draws one of them into a rectangle of any size.
struct Part
{
    enum Flags : unsigned
    {
        OPAQUE = 1,      // leaves no pixel of its rectangle transparent
        TEXT_HIGH = 2,   // as high as a line of text and its design height
    };

    const wchar_t* m_pSection;
    const wchar_t* m_pItem;
    int m_nStates;
    KxSize m_size;   // design size
    void (*m_pDraw)(Canvas& canvas, int nState);
    unsigned m_nFlags = 0;
};

std::span<const Part> GetParts();

// The small icons, 16 x 16 each: "Checked", "GrayedCheck", "Unchecked", "Lock".
constexpr const wchar_t* ICON_NAMES[] = {L"Unchecked", L"Checked", L"GrayedCheck", L"Lock"};
void DrawIcon(Canvas& canvas, int nIcon);
