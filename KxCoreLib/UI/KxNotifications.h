#pragma once

#include <cstdint>

// What controls tell their owners through KxCallbackWnd::Notify. The flag is always false; the parameter is 0 unless
// said.
enum KxNotification : uint32_t
{
    NOTIFY_DROP_DOWN_OPENING = 11,   // combo box
    NOTIFY_DROP_DOWN_CHANGED = 12,   // the drop-down changed the selection
    NOTIFY_DROP_DOWN_CLOSED = 13,

    NOTIFY_TEXT_CHANGED = 20,           // edit control, at once
    NOTIFY_TEXT_CHANGED_DELAYED = 21,   // once after several changes
    NOTIFY_EDITING_ENDED = 22,
    NOTIFY_ENTER = 23,   // only when the control was asked for it
    NOTIFY_SUGGESTION_APPLIED = 24,

    NOTIFY_SELECTION_CHANGED = 30,   // report controls
    NOTIFY_ITEM_ACTIVATED = 31,      // Return or a double click on a row

    NOTIFY_SLIDER_CHANGED = 50,
    NOTIFY_SLIDER_COMMITTED = 51,

    NOTIFY_CLICKED = 70,   // buttons; check boxes and radio buttons: the check changed
    NOTIFY_AUTO_REPEAT = 71,
    NOTIFY_HOVER_ACTIVATED = 72,
    NOTIFY_DOUBLE_CLICKED = 73,
    NOTIFY_RIGHT_BUTTON_UP = 74,
    NOTIFY_MIDDLE_BUTTON_UP = 75,

    NOTIFY_TAB_SELECTED = 80,   // parameter: index of the tab, as for all of them but the one that closes others
    NOTIFY_TAB_CLOSE = 81,
    NOTIFY_TAB_CLOSE_OTHERS = 82,   // a list of ints, from high to low, ended by -1; valid during the call
    NOTIFY_TAB_RIGHT_BUTTON_UP = 83,
    NOTIFY_TAB_MIDDLE_BUTTON_UP = 84,

    NOTIFY_SCROLLED = 90,   // parameter: the new position

    NOTIFY_ACCEPTED = 1000,    // Return in a single-line edit control; a choice in the list of a list-style combo box
    NOTIFY_CANCELLED = 1001,   // Escape there; such a list closed without a choice
    NOTIFY_FOCUS_LOST = 1002,
    NOTIFY_LIST_CHANGED = 1003,    // list editor
    NOTIFY_CHECK_CHANGED = 1004,   // report controls; parameter: the row
};
