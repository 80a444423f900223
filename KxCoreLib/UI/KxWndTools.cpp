#include "KxCoreLib/UI/KxWndTools.h"

#include "KxCoreLib/UI/desktop/KxKeyboard.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"

bool KxWndTools::RunModalLoop(const bool*, const KxWndPtr&, int)
{
    return false;
}
bool KxWndTools::TranslateKey(const KxNativeEvent*, uint32_t*, uint32_t*)
{
    return false;
}
KxWndPtr KxWndTools::WindowFromPoint(KxPoint)
{
    return {};
}
bool KxWndTools::IsMouseOverWindow(const KxWndPtr&, KxPoint, bool)
{
    return false;
}
bool KxWndTools::IsChildWindow(const KxWndPtr&, const KxWndPtr&, bool)
{
    return false;
}
bool KxWndTools::IsForegroundWindow(const KxWndPtr&)
{
    return false;
}
KxString KxWndTools::GetWindowClassName(unsigned long)
{
    return {};
}
unsigned long KxWndTools::FindWindowByClass(const KxString&)
{
    return 0;
}
KxString KxWndTools::GetProgramWindowName()
{
    return {};
}
bool KxWndTools::SetWindowPos(const KxWndPtr&, KxRect, uint32_t)
{
    return false;
}
KxPoint KxWndTools::GetCursorPos()
{
    return {};
}

bool IsKeyDown(uint32_t)
{
    return false;
}
void SendKeyStroke(uint32_t, unsigned long) {}
uint32_t GetCharFromKey(uint32_t nKey, bool)
{
    return nKey;
}

KxMonitor::KxMonitor(int) {}
