/*
 * Keeps the user's transparency mode for popups in the registry key "Properties"; reading falls
 * back to 1 when no value is there.
 */
#include "KxCoreLib/UI/popups/CTransparentWindowHelper.h"

#include "KxCoreLib/system/KxRegistryKey.h"

static const wchar_t* const PROPERTIES = L"Properties";
static const wchar_t* const TRANSPARENCY_MODE = L"General - Popup Transparency Mode";

int GetPopupTransparencyMode()
{
    return KxRegistryKey(PROPERTIES).GetInt(TRANSPARENCY_MODE, 1);
}

void SetPopupTransparencyMode(int nMode)
{
    KxRegistryKey(PROPERTIES, true).SetInt(TRANSPARENCY_MODE, nMode);
}
