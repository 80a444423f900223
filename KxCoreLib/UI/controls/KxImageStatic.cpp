/*
 * Shows either an image set directly or one named by a section and item of the skin. GetImage()
 * makes the choice for both drawing and measuring: an image in m_pImage wins, otherwise the skin
 * is asked again at each call. The loading methods all end in SetImage() or SetSkinImage(), which
 * request a redraw.
 */
#include "KxCoreLib/UI/controls/KxImageStatic.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxResourcePath.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <climits>
#include <cmath>

KxImageStatic::KxImageStatic() : m_nBackgroundColor(KxTools::GetColor(KX_COLOR_PANEL)) {}

KxImageStatic::~KxImageStatic() = default;

bool KxImageStatic::SetImage(IKxImage* pImage, bool bOwned)
{
    // Without OWNED the image isn't freed here, so the caller must keep it alive for as long as it
    // is shown.
    m_pImage.Set(pImage, bOwned ? KxOwnedPtr<IKxImage>::OWNED : 0);
    if (pImage)
        pImage->SetLoadedMode(4);
    Redraw();
    return true;
}

bool KxImageStatic::SetSkinImage(const KxString& section, const KxString& item)
{
    // An image of its own would hide the skin part in GetImage(), so it is dropped first.
    m_pImage.Reset();
    m_skinSection = section;
    m_skinItem = item;
    Redraw();
    return true;
}

void KxImageStatic::ClearImage()
{
    SetSkinImage({}, {});
}

IKxImage* KxImageStatic::GetImage()
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    if (m_pImage || !pSkin || m_skinSection.IsEmpty() || m_skinItem.IsEmpty())
        return m_pImage;
    IKxSkinElement* pPart = KxTools::GetSkinPart(pSkin, m_skinSection, m_skinItem);
    return pPart ? pPart->GetImage() : nullptr;
}

KxSize KxImageStatic::GetImageSize()
{
    IKxImage* pImage = GetImage();
    return pImage ? pImage->GetSize() : KxSize{};
}

bool KxImageStatic::HasSkinArt(const KxString& name, const KxString& section)
{
    IKxSkinService* pSkin = KxTools::GetSkin();
    return pSkin && pSkin->GetImage(FormatString(L"%s::%s", section, name));
}

bool KxImageStatic::LoadImageFile(const KxString& path)
{
    IKxImage* pImage = KxImageApp::LoadImageFile(path);
    // A failed load sets a null image, so the previous one is dropped as well.
    SetImage(pImage, true);
    return pImage != nullptr;
}

bool KxImageStatic::LoadImageFileTryExtensions(const KxString& base)
{
    // The first extension that loads ends the chain; the later ones aren't tried.
    return LoadImageFile(base + L".png") || LoadImageFile(base + L".jpg") || LoadImageFile(base + L".gif") ||
           LoadImageFile(base + L".bmp");
}

bool KxImageStatic::SetImageName(const KxString& name, bool bTrySkinArt)
{
    if (bTrySkinArt && HasSkinArt(name, L"ART"))
        return SetSkinImage(L"ART", name);
    KxString path;
    if (!name.IsEmpty())
        path = GetResourceFilePath(KxString(L"image:") + name, 3);
    // The second lookup runs only if the first found no path.
    if (!name.IsEmpty() && path.IsEmpty())
        path = GetResourceFilePath(KxString(L"image:") + name, 0);
    return LoadImageFile(path);
}

bool KxImageStatic::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    if (!m_bTransparent)
        pBuffer->FillSolidRect(rect, m_nBackgroundColor);
    if (m_bFramed)
    {
        const uint32_t nEdge = KxTools::GetColor(KX_COLOR_ETCHED_UPPER);
        pBuffer->Draw3dRect(rect, nEdge, nEdge);
        // Keeps the picture from covering the frame just drawn.
        rect = rect.GetDeflated(1, 1);
    }
    const int nFit = (m_bKeepProportions ? KX_FIT_PROPORTIONS : 0) | (m_bEnlarge ? 0 : KX_FIT_NO_ENLARGING);
    if (IKxImage* pImage = GetImage())
        pImage->Draw(pBuffer->GetImage(), rect, nFit);
    return true;
}

KxSize KxImageStatic::GetPreferredSize(const KxSizeQuery& query)
{
    const int nFrame = m_bFramed ? 2 * ScaleForDPI(1) : 0;
    const KxSize picture = GetImageSize();
    // Only an image in m_pImage is fitted to a width limit; a skin part keeps its own size. The
    // test for positive sizes also prevents a division by zero below.
    if (query.nWidthLimit <= 0 || query.nWidthLimit == INT_MAX || !m_pImage || picture.cx <= 0 || picture.cy <= 0)
        return {picture.cx + nFrame, picture.cy + nFrame};
    const int nWidth = query.nWidthLimit - nFrame;
    // The height follows the picture's proportions within the frame. With a limit of 202, a frame
    // of 2 and a picture of 400 by 300, the inner width is 200, the inner height 150, and the
    // result 202 by 152.
    return {query.nWidthLimit, int(std::lround(double(nWidth) * picture.cy / picture.cx)) + nFrame};
}

void KxImageStatic::OnLDoubleClick(const KxPoint& point)
{
    const KxWndPtr parent = GetParent();
    // The parent gets the double-click as if it had been hit itself, with the point in its own
    // coordinates.
    if (parent.IsValid())
        parent->OnLDoubleClick(PointToParent(point));
}
