#include "interfaces/KxNativeEvent.h"

#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/desktop/Xlib.h"

uint32_t KxNativeEvent::GetMessage() const
{
    switch (GetType())
    {
    case Expose:
        return 15;
    case KeyPress:
        return 256;
    case MotionNotify:
        return 512;
    case ButtonPress:
    case ButtonRelease:
    {
        const uint32_t nRelease = GetType() == ButtonRelease ? 1 : 0;
        const unsigned nButton = m_pEvent->xbutton.button;
        return nButton == 1 ? 513 + nRelease : nButton == 3 ? 516 + nRelease : 0;
    }
    default:
        return 0;
    }
}

uint32_t KxNativeEvent::GetKey() const
{
    uint32_t nCharacter = 0;
    uint32_t nKey = 0;
    return GetMessage() == 256 && KxWndTools::TranslateKey(this, &nCharacter, &nKey) ? nKey : 0;
}

bool KxNativeEvent::IsControlDown(uint32_t nKeysym) const
{
    return nKeysym == XK_Control_L && IsKeyDown(XK_Control_L);   // which means either side of the keyboard
}
