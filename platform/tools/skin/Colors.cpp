#include "platform/tools/skin/Colors.h"

#include "platform/tools/skin/Palette.h"

uint32_t GetNumberedColor(int nIndex, const wchar_t* pSection)
{
    switch (nIndex)
    {
    case 5:   // rows; without a section every window before its first paint, and the ground of list headers
        return pSection && *pSection ? Palette::SURFACE : Palette::WINDOW;
    case 1:    // tooltips, picture controls, what lies under a scroll bar
    case 2:    // the lower right edge of etched lines: the upper left one alone makes a thin line
    case 4:    // dialogs
    case 6:    // odd rows
    case 10:   // disabled rows
    case 32:   // disabled fields
    case 44:
        return Palette::WINDOW;
    case 22:   // tree rows
    case 29:   // selected text
    case 31:   // fields
    case 43:   // combo boxes
    case 69:   // menus
    case 82:   // the search field: selected text, ground
    case 83:
        return Palette::SURFACE;
    case 3:   // the upper left edge of etched lines
        return Palette::LINE;
    case 72:   // menu frames
        return Palette::STRONG_LINE;
    case 17:   // grid lines
    case 25:
    case 73:   // menu separators
        return Palette::SOFT_LINE;
    case 7:    // selected rows
    case 24:   // in trees
    case 62:   // marked frames
    case 70:   // the current menu row
        return Palette::SELECTION;
    case 8:    // marked rows
    case 9:    // hot rows
    case 23:   // in trees
        return Palette::HOT;
    case 13:   // text of marked rows, plain and selected; the insertion mark
    case 14:
    case 34:   // ground of selected text
    case 37:   // hot links
    case 84:
        return Palette::ACCENT;
    case 18:   // column captions
    case 26:   // expand boxes
    case 30:   // cue texts
        return Palette::SECOND_TEXT;
    case 16:   // disabled texts: rows, fields, labels, combo boxes, menus
    case 28:
    case 36:
    case 40:
    case 71:
        return Palette::DISABLED;
    default:
        return Palette::TEXT;
    }
}
