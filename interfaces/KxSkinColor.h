#pragma once

// The colours of the skin that IKxProductInfo::GetColor tells. "Ground" is what lies behind a text.
enum KxSkinColor : int
{
    KX_COLOR_TEXT = 0,
    KX_COLOR_PANEL = 1,          // tooltips, picture controls, what lies under a scroll bar
    KX_COLOR_ETCHED_LOWER = 2,   // the lower right edge of etched lines; the upper left one alone makes a thin line
    KX_COLOR_ETCHED_UPPER = 3,
    KX_COLOR_DIALOG = 4,

    // Rows of lists, which name their section. Without one the ground is that of column captions, and of each window
    // before it is painted.
    KX_COLOR_GROUND = 5,
    KX_COLOR_ODD_GROUND = 6,
    KX_COLOR_SELECTED_GROUND = 7,
    KX_COLOR_MARKED_GROUND = 8,
    KX_COLOR_HOT_GROUND = 9,
    KX_COLOR_DISABLED_GROUND = 10,
    KX_COLOR_ROW_TEXT = 11,
    KX_COLOR_SELECTED_TEXT = 12,
    KX_COLOR_MARKED_TEXT = 13,   // also the mark between rows where dragged ones would go
    KX_COLOR_MARKED_SELECTED_TEXT = 14,
    KX_COLOR_HOT_TEXT = 15,
    KX_COLOR_DISABLED_TEXT = 16,
    KX_COLOR_GRID_LINE = 17,
    KX_COLOR_CAPTION_TEXT = 18,

    KX_COLOR_TREE_TEXT = 19,
    KX_COLOR_TREE_HOT_TEXT = 20,
    KX_COLOR_TREE_SELECTED_TEXT = 21,
    KX_COLOR_TREE_GROUND = 22,
    KX_COLOR_TREE_HOT_GROUND = 23,
    KX_COLOR_TREE_SELECTED_GROUND = 24,
    KX_COLOR_TREE_GRID_LINE = 25,
    KX_COLOR_EXPAND_BOX = 26,

    KX_COLOR_FIELD_TEXT = 27,
    KX_COLOR_FIELD_DISABLED_TEXT = 28,
    KX_COLOR_FIELD_SELECTED_TEXT = 29,
    KX_COLOR_FIELD_CUE_TEXT = 30,
    KX_COLOR_FIELD_GROUND = 31,
    KX_COLOR_FIELD_DISABLED_GROUND = 32,
    KX_COLOR_FIELD_SELECTION = 34,

    KX_COLOR_LABEL_TEXT = 35,
    KX_COLOR_LABEL_DISABLED_TEXT = 36,
    KX_COLOR_LABEL_HOT_TEXT = 37,

    // Fields with a drawn frame, and combo boxes.
    KX_COLOR_FRAMED_TEXT = 39,
    KX_COLOR_FRAMED_DISABLED_TEXT = 40,
    KX_COLOR_FRAMED_HOT_TEXT = 41,
    KX_COLOR_FRAMED_FOCUSED_TEXT = 42,
    KX_COLOR_FRAMED_GROUND = 43,
    KX_COLOR_FRAMED_DISABLED_GROUND = 44,
    KX_COLOR_FRAMED_MARKED_TEXT = 56,
    KX_COLOR_FRAMED_MARKED_GROUND = 62,

    KX_COLOR_MENU_TEXT = 67,
    KX_COLOR_MENU_SELECTED_TEXT = 68,
    KX_COLOR_MENU_GROUND = 69,
    KX_COLOR_MENU_SELECTION = 70,
    KX_COLOR_MENU_DISABLED_TEXT = 71,
    KX_COLOR_FRAME = 72,   // around menus and lists
    KX_COLOR_MENU_SEPARATOR = 73,

    KX_COLOR_SEARCH_TEXT = 81,
    KX_COLOR_SEARCH_SELECTED_TEXT = 82,
    KX_COLOR_SEARCH_GROUND = 83,
    KX_COLOR_SEARCH_SELECTION = 84
};
