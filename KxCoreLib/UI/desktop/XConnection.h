#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

#include <initializer_list>

class KxBuffer;
struct _XDisplay;

// The connection of the display service, and the requests to the X server that several classes make. Without a display
// they do nothing and find nothing.
namespace XConnection
{
_XDisplay* GetDisplay();   // null without a display, or once it is gone
unsigned long GetRootWindow();
unsigned long GetAtom(const char* pName);   // made when it is missing

// The window around it, and its children from the lowest to the topmost. False when there is no such window.
bool GetFamily(unsigned long nWindow, unsigned long& nParent, KxNumberArray<unsigned long>& children);

// Other programs refuse a text with half an emoji in it, which is there where a text was cut within one, or end it
// there. A replacement character stands for what is no character.
KxString MakeReadable(KxString text);
void SetTextProperty(unsigned long nWindow, const char* pProperty, const KxString& text);
// A name that window managers show, also to those that only know its old property: XA_WM_NAME or XA_WM_ICON_NAME.
void SetNameProperty(unsigned long nWindow, const char* pProperty, unsigned long nOldProperty, const KxString& name);
void SetProperty(unsigned long nWindow, const char* pProperty, unsigned long nType, const unsigned long* pItems,
                 int nCount);
KxRect GetWorkArea();   // the desktop without its panels; empty when the window manager does not tell
void GetAtomsProperty(unsigned long nWindow, const char* pProperty, KxNumberArray<unsigned long>& atoms);
bool GetBytesProperty(unsigned long nWindow, const char* pProperty, const char* pType, KxBuffer& data);
KxString GetTextProperty(unsigned long nWindow, const char* pProperty);   // in UTF-8

// A message with up to five items.
void SendToWindow(unsigned long nWindow, const char* pMessage, std::initializer_list<unsigned long> items);
// Asks the window manager to do something with a window. False when the request could not be sent.
bool AskWindowManager(unsigned long nWindow, const char* pRequest, std::initializer_list<unsigned long> items);
}   // namespace XConnection
