#pragma once

struct _XDisplay;

// Whether the display is Xwayland's: then other programs may have the keyboard without the X server knowing of them.
bool IsXwayland(_XDisplay* pDisplay);
