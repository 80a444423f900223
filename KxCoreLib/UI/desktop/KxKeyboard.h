#pragma once

#include "KxCoreLib/text/KxArray.h"

#include <cstdint>

// The keyboard as it is right now, and keys that nobody pressed. Keys are X keysyms.

// Tab, Shift and Control (the left ones), Alt (as XK_Menu), level 3 and the media keys; 1 and 2 are the pointer's left
// and middle button. A modifier counts on either side of the keyboard. False for all others.
bool IsKeyDown(uint32_t nKey);
bool IsPointerButtonDown(unsigned nMasks);   // any of these, as X has them
// In the 32 bytes that XQueryKeymap fills.
bool IsKeycodeDown(const char* pKeymap, int nKeycode);

enum KeyEventFlags : uint32_t
{
    KEY_PRESS = 1,
    KEY_RELEASE = 2
};

// Window 0 is the one with the focus.
void SendKeyEvent(uint32_t nKeysym, uint32_t nFlags, unsigned long nWindow = 0);
void SendKeyStroke(uint32_t nKeysym, unsigned long nWindow = 0);
void SendKeyChord(const KxNumberArray<uint32_t>& keysyms, unsigned long nWindow = 0);   // released in reverse order
void ToggleNumLock(unsigned long nWindow = 0);

// What a key types on a US keyboard, 0 for nothing, and which key types a character, -1 for none.
uint32_t GetCharFromKey(uint32_t nKey, bool bShift);
int GetKeyForChar(uint32_t nCharacter);
