#pragma once

#include "KxCoreLib/text/KxString.h"

class IKxImage;

// Puts texts and pictures on the clipboard and reads them back. Every call waits for the other program, but never
// without a limit. Only the thread of the event loop may call it.
class CClipboardHelper
{
public:
    // With bKeep what was offered before stays until the new text replaces it.
    static bool StringToClipboard(const KxString& text, bool bKeep = false);
    static bool StringFromClipboard(KxString& text);   // true and an empty text when there is none
    static bool System_EmptyClipboard();
    static bool CopyLinuxImage(IKxImage* pImage);
    static bool PasteLinuxImage(IKxImage* pImage);
    static bool GetClipboardContainsImage();
    static bool HTMLToClipboard(const KxString& fragment, bool bKeep = false);
    static bool HTMLFromClipboard(KxString& text);
};
