/*
 * Reduces the many colour numbers of the controls to a few palette entries, so that changing one
 * entry changes every number mapped to it. The result is 0xRRGGBB; the interfaces' own order needs
 * SwapColor.
 */
#include "platform/tools/skin/Colors.h"

#include "interfaces/KxSkinColor.h"
#include "platform/tools/skin/Palette.h"

uint32_t GetNumberedColor(int nIndex, const wchar_t* pSection)
{
    switch (nIndex)
    {
    case KX_COLOR_GROUND:
        // A caller that names a section gets the white surface; a null or empty name gets the
        // window's ground.
        return pSection && *pSection ? Palette::SURFACE : Palette::WINDOW;
    case KX_COLOR_PANEL:
    case KX_COLOR_ETCHED_LOWER:
    case KX_COLOR_DIALOG:
    case KX_COLOR_ODD_GROUND:
    case KX_COLOR_DISABLED_GROUND:
    case KX_COLOR_FIELD_DISABLED_GROUND:
    case KX_COLOR_FRAMED_DISABLED_GROUND:
        return Palette::WINDOW;
    case KX_COLOR_TREE_GROUND:
    case KX_COLOR_FIELD_SELECTED_TEXT:
    case KX_COLOR_FIELD_GROUND:
    case KX_COLOR_FRAMED_GROUND:
    case KX_COLOR_MENU_GROUND:
    case KX_COLOR_SEARCH_SELECTED_TEXT:
    case KX_COLOR_SEARCH_GROUND:
        // Two text colours are among these grounds: selected text in fields and searches is white
        // because its selection is the accent colour.
        return Palette::SURFACE;
    case KX_COLOR_ETCHED_UPPER:
        return Palette::LINE;
    case KX_COLOR_FRAME:
        return Palette::STRONG_LINE;
    case KX_COLOR_GRID_LINE:
    case KX_COLOR_TREE_GRID_LINE:
    case KX_COLOR_MENU_SEPARATOR:
        return Palette::SOFT_LINE;
    case KX_COLOR_SELECTED_GROUND:
    case KX_COLOR_TREE_SELECTED_GROUND:
    case KX_COLOR_FRAMED_MARKED_GROUND:
    case KX_COLOR_MENU_SELECTION:
        return Palette::SELECTION;
    case KX_COLOR_MARKED_GROUND:
    case KX_COLOR_HOT_GROUND:
    case KX_COLOR_TREE_HOT_GROUND:
        return Palette::HOT;
    case KX_COLOR_MARKED_TEXT:
    case KX_COLOR_MARKED_SELECTED_TEXT:
    case KX_COLOR_FIELD_SELECTION:
    case KX_COLOR_LABEL_HOT_TEXT:
    case KX_COLOR_SEARCH_SELECTION:
        return Palette::ACCENT;
    case KX_COLOR_CAPTION_TEXT:
    case KX_COLOR_EXPAND_BOX:
    case KX_COLOR_FIELD_CUE_TEXT:
        return Palette::SECOND_TEXT;
    case KX_COLOR_DISABLED_TEXT:
    case KX_COLOR_FIELD_DISABLED_TEXT:
    case KX_COLOR_LABEL_DISABLED_TEXT:
    case KX_COLOR_FRAMED_DISABLED_TEXT:
    case KX_COLOR_MENU_DISABLED_TEXT:
        return Palette::DISABLED;
    default:
        // Numbers without a case land here, so a new ground needs a case of its own or it comes
        // out in the dark text colour.
        return Palette::TEXT;
    }
}
