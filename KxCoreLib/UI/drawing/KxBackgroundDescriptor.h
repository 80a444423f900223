#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

#include <cstdint>

class CGDIBuffer;
class KxWnd;

// False when the skin has no such part.
bool DrawSkinPart(IKxImage* pImage, const KxRect& rect, const wchar_t* pSection, const wchar_t* pItem, int nState);
bool DrawDialogBackground(CGDIBuffer* pBuffer, const KxRect& rect);

// How the background of a window or control is painted.
class KxBackgroundDescriptor
{
public:
    KxBackgroundDescriptor() = default;

    bool Reset();   // paints nothing
    bool SetColor(uint32_t nColor);
    bool SetImage(IKxImage* pImage, uint32_t nOwnership);
    bool SetSkinPart(const KxString& section, const KxString& item, int nState);
    bool SetDialogBack();
    bool SetParentBack();
    // An empty clip is the whole rectangle. Without a window there is no parent's background.
    bool Draw(KxWnd* pWindow, CGDIBuffer* pBuffer, const KxRect& rect, uint32_t nAlpha, const KxRect& clip);

private:
    enum Kind
    {
        NONE = 0,
        COLOR = 1,
        IMAGE = 2,
        SKIN_PART = 3,
        DIALOG_BACK = 4,
        PARENT_BACK = 5
    };

    bool DrawBlended(KxWnd* pWindow, CGDIBuffer* pBuffer, const KxRect& rect, uint32_t nAlpha);

    Kind m_kind = NONE;
    uint32_t m_nColor = 0;
    KxString m_section;
    KxString m_item;
    int m_nState = 0;
    KxOwnedPtr<IKxImage> m_image{nullptr, KxOwnedPtr<IKxImage>::OWNED};
};
