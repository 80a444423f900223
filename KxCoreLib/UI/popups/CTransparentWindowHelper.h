#pragma once

class KxWndPtr;

// Whether windows can be translucent: on this platform none can.
class CTransparentWindowHelper
{
public:
    virtual ~CTransparentWindowHelper() = default;

    static bool CanBeTranslucent(const KxWndPtr& /*window*/) { return false; }
};

// The user's choice for menus and other popups.
int GetPopupTransparencyMode();
void SetPopupTransparencyMode(int nMode);
