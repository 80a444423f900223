/*
 * Draws the text of a group's head and, in the room to its right, an image that is loaded once in
 * the constructor. The image is placed by the right edge that the base class leaves in the text
 * rectangle.
 */
#include "KxCoreLib/UI/report/KxPostTextImageRootReportCtrlItem.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxImage.h"

#include <algorithm>

// From the left edge of the control, so that the images of short texts stand below one another. At scale 1.
static constexpr int MIN_IMAGE_LEFT = 126;
static constexpr int LOADED_MODE = 4;

KxPostTextImageRootReportCtrlItem::KxPostTextImageRootReportCtrlItem(KxReportCtrlData* pData, const KxString& imageFile)
    : KxRootReportCtrlItem(pData), m_pPostImage(KxImageApp::LoadImageFile(imageFile))
{
    if (m_pPostImage)
        m_pPostImage->SetLoadedMode(LOADED_MODE);
}

// Defined here, where IKxImage is complete, as unique_ptr needs to delete it.
KxPostTextImageRootReportCtrlItem::~KxPostTextImageRootReportCtrlItem() = default;

bool KxPostTextImageRootReportCtrlItem::DrawText(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, KxRect& text,
                                                 const KxRect& row, IKxFont* pFont, uint32_t nColor)
{
    // Kept before the base call changes the rectangle; it limits the image.
    const int nRight = text.right;
    KxRootReportCtrlItem::DrawText(pCtrl, pBuffer, text, row, pFont, nColor);
    // At scale 1 a text ending at 90 puts the image at 126, one ending at 200 puts it at 202.
    const int nLeft = std::max(text.right + ScaleForDPI(2), ScaleForDPI(MIN_IMAGE_LEFT));
    // An image wider than the room left is dropped, not squeezed in.
    if (m_pPostImage && m_pPostImage->GetWidth() <= nRight - nLeft)
        m_pPostImage->Draw(pBuffer->GetImage(), {nLeft, row.top, nRight, row.bottom},
                           KX_FIT_PROPORTIONS | KX_FIT_NO_ENLARGING);
    return true;
}
