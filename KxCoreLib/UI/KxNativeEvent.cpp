/*
 * Translates X events into window messages and keys. GetKey builds on GetMessage, while the other
 * queries look at the key state directly.
 */
#include "interfaces/KxNativeEvent.h"

#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/desktop/Xlib.h"

uint32_t KxNativeEvent::GetMessage() const
{
    switch (GetType())
    {
    case Expose:
        return KX_MESSAGE_PAINT;
    case KeyPress:
        return KX_MESSAGE_KEY_DOWN;
    case MotionNotify:
        return KX_MESSAGE_MOUSE_MOVE;
    case ButtonPress:
    case ButtonRelease:
    {
        // Each button's release message is its press message plus 1. Buttons other than 1 and 3,
        // such as the wheel's 4 and 5, give 0.
        const uint32_t nRelease = GetType() == ButtonRelease ? 1 : 0;
        const unsigned nButton = m_pEvent->xbutton.button;
        return nButton == 1 ? KX_MESSAGE_LEFT_DOWN + nRelease : nButton == 3 ? KX_MESSAGE_RIGHT_DOWN + nRelease : 0;
    }
    default:
        return 0;
    }
}

uint32_t KxNativeEvent::GetKey() const
{
    uint32_t nCharacter = 0;
    uint32_t nKey = 0;
    // The message is tested first, so TranslateKey is asked about key presses alone; the character
    // it yields is dropped.
    return GetMessage() == KX_MESSAGE_KEY_DOWN && KxWndTools::TranslateKey(this, &nCharacter, &nKey) ? nKey : 0;
}

bool KxNativeEvent::IsControlDown(uint32_t nKeysym) const
{
    return nKeysym == KEY_CONTROL && IsKeyDown(KEY_CONTROL);   // which means either side of the keyboard
}

bool KxNativeEvent::IsDragging() const
{
    return GetType() == KeyPress && (m_pEvent->xkey.state & (Button1Mask | Button2Mask | Button3Mask)) != 0;
}
