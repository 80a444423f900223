#pragma once

#include "interfaces/IKxImage.h"
#include "interfaces/KxWndPtr.h"

#include <climits>

struct KxWindowPlacement;

// What every window and control uses: sizes for the screen's resolution, where the pointer and the focus are. Without
// the tools library nothing is scaled and nothing has the focus.

// A design size in pixels for this screen. Mode 0 scales; the others are for sizes that were scaled before.
int ScaleForDPI(int nValue, int nMode = 0);
KxSize ScaleSizeForDPI(KxSize* pSize, int nMode = 0);
KxRect ScaleRectForDPI(KxRect rect, int nMode = 0);

// What IKxImage::DrawText covers, in pixels; an empty text has the height of a line. A null font is the default font.
// Zeros without the image library.
KxSize GetTextSize(const wchar_t* pText, IKxFont* pFont = nullptr, uint32_t nFormat = KX_TEXT_PLAIN,
                   int nMaxWidth = INT_MAX);

// Empty for an empty reference.
KxRect GetWndRect(const KxWndPtr& window);   // on the screen
KxRect GetWndClientRect(const KxWndPtr& window);

KxPoint GetCursorScreenPos();
KxPoint GetCursorClientPos(const KxWndPtr& window);
void GetCursorPosInWindow(KxPoint& point, const KxWndPtr& window);   // on the screen for an empty reference

KxWndPtr GetFocusWindow(bool bFlag = true);
// The window itself or the nearest one around it that is an X window.
KxWndPtr GetNativeWndPtr(const KxWndPtr& window);

bool GetWndPlacement(const KxWndPtr& window, KxWindowPlacement* pPlacement);
bool SetWndPlacement(const KxWndPtr& window, KxWindowPlacement* pPlacement);   // moves it; the show state is not used
