/*
 * Paints a background whose kind decides which of the other fields count. The setters clear the
 * descriptor before they fill it, so nothing of an earlier kind lingers, and Draw then switches on
 * the kind. Below full opacity Draw hands over to DrawBlended, which calls Draw once more, opaque,
 * on a buffer of its own and lays the result over the target.
 */
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"

#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"
#include "interfaces/KxWnd.h"

static constexpr int OPAQUE = 255;

bool DrawSkinPart(IKxImage* pImage, const KxRect& rect, const wchar_t* pSection, const wchar_t* pItem, int nState)
{
    IKxSkinElement* pElement = KxTools::GetSkinPart(pSection, pItem);
    return pElement && pElement->Draw(pImage, rect, nState);
}

bool DrawDialogBackground(CGDIBuffer* pBuffer, const KxRect& rect)
{
    // A skin without this part gets the plain dialog colour instead, which is why the answer is
    // true either way.
    if (!DrawSkinPart(pBuffer->GetImage(), rect, L"Frame", L"DialogBack", 0))
        pBuffer->GetImage()->FillRect(rect, KxTools::GetColor(KX_COLOR_DIALOG), OPAQUE, OPAQUE);
    return true;
}

bool KxBackgroundDescriptor::Reset()
{
    m_kind = NONE;
    m_nColor = 0;
    m_section.Empty();
    m_item.Empty();
    m_nState = 0;
    m_image.Reset();
    return true;
}

bool KxBackgroundDescriptor::SetColor(uint32_t nColor)
{
    Reset();
    m_kind = COLOR;
    m_nColor = nColor;
    return true;
}

bool KxBackgroundDescriptor::SetImage(IKxImage* pImage, uint32_t nOwnership)
{
    // The picture already held must not go through Reset, which would let go of it, and delete it
    // if owned, just before it is set again.
    if (pImage != m_image)
        Reset();
    m_kind = IMAGE;
    m_image.Set(pImage, nOwnership);
    return true;
}

bool KxBackgroundDescriptor::SetSkinPart(const KxString& section, const KxString& item, int nState)
{
    const KxString newSection = section;   // they may be this object's own
    const KxString newItem = item;
    Reset();
    m_kind = SKIN_PART;
    m_section = newSection;
    m_item = newItem;
    m_nState = nState;
    return true;
}

bool KxBackgroundDescriptor::SetDialogBack()
{
    Reset();
    m_kind = DIALOG_BACK;
    return true;
}

bool KxBackgroundDescriptor::SetParentBack()
{
    Reset();
    m_kind = PARENT_BACK;
    return true;
}

bool KxBackgroundDescriptor::Draw(KxWnd* pWindow, CGDIBuffer* pBuffer, const KxRect& rect, uint32_t nAlpha,
                                  const KxRect& clip)
{
    // Painting nothing is what was asked for, so it counts as success.
    if (m_kind == NONE)
        return true;
    if (nAlpha < OPAQUE)
        return DrawBlended(pWindow, pBuffer, rect, nAlpha);
    IKxImage* pImage = pBuffer->GetImage();
    switch (m_kind)
    {
    case COLOR:
        // Only this kind looks at the clip. A rectangle from 0 to 100 with a clip from 50 to 150
        // is filled from 50 to 100; if they do not meet, nothing is filled and the answer is still
        // true.
        if (const KxRect area = clip.IsEmpty() ? rect : clip.GetIntersection(rect); !area.IsEmpty())
            pImage->FillRect(area, m_nColor, OPAQUE, OPAQUE);
        return true;
    case IMAGE:
        if (m_image)
            m_image->Draw(pImage, rect, 0);
        return m_image != nullptr;
    case SKIN_PART:
        return DrawSkinPart(pImage, rect, m_section, m_item, m_nState);
    case DIALOG_BACK:
        return DrawDialogBackground(pBuffer, rect);
    case PARENT_BACK:
        // A control is drawn over its parent, whose background is there already.
        if (pWindow && pWindow->IsKindOf("KxSystemWnd"))
            return DrawDialogBackground(pBuffer, rect);
        // True for a control although nothing is painted here; false for other windows and for
        // none.
        return pWindow && pWindow->IsKindOf("KxControlWnd");
    default:
        return false;
    }
}

bool KxBackgroundDescriptor::DrawBlended(KxWnd* pWindow, CGDIBuffer* pBuffer, const KxRect& rect, uint32_t nAlpha)
{
    CGDIBuffer buffer;
    // Same size, moved to the origin of the temporary buffer: 40,30 to 140,80 becomes 0,0 to
    // 100,50. The last Draw puts it back at rect.
    const KxRect whole = KxRect::At({}, rect.GetSize());
    if (!buffer.CreateForRect(whole, pBuffer->GetDrawTarget()))
        return false;
    // Full opacity keeps this call from coming back here.
    const bool bDrawn = Draw(pWindow, &buffer, whole, OPAQUE, {});
    // Set on a picture that goes away with the local buffer, so it is not restored.
    buffer.GetImage()->SetOpacity(int(nAlpha));
    buffer.GetImage()->Draw(pBuffer->GetImage(), rect, 0);
    return bDrawn;
}
