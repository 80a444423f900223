#include "KxCoreLib/UI/drawing/KxSkinImageList.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CSmallIconCache.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxResourcePath.h"
#include "interfaces/IKxSkinService.h"

#include <iterator>
#include <memory>

using CImagePtr = std::unique_ptr<IKxImage>;

namespace
{
struct CList
{
    const wchar_t* m_pName;
    KxSize m_itemSize = {};             // 0: as loaded
    bool m_bInactive = false;           // tinted
    const wchar_t* m_pPart = nullptr;   // of the skin, when it has another name
};

constexpr CList LISTS[] = {
    {nullptr},   // the small icons
    {nullptr, {}, true},
    {L"Options", {20, 20}},
    {L"ActionWindowNavigation", {20, 20}, false, L"ActionBarNavigation"},
    {L"CDRip"},
    {L"Recorder"},
    {L"PartyMode"},
    {L"Converter"},
    {L"MediaModes", {24, 24}},
    {L"MediaModes", {24, 24}, true},
    {L"PluginManager", {16, 16}},
    {L"OptionsTree", {16, 16}},
    {L"SmartlistImages", {64, 64}},
    {L"ViewHeader", {22, 18}},
    {L"ImageEditorToolbar", {23, 20}},
    {L"CDDB_ZEDB"},
    {L"Transceiver"},
    {L"RemoteControl"},
    {L"IRAmpEmitter"},
    {L"IRTVEmitter"},
    {L"TaskbarButtons", {32, 32}},
    {L"LastfmLogo"},
    {L"SystemIcons", {48, 48}},
    {L"DropHere"},
    {L"AutomaticPlaylistBackground"},
    {L"ViewHeaderDrivesDevices"},
    {L"ViewHeaderServicesPlugins"},
    {L"ViewHeaderDownload"},
    {L"ViewHeaderPlaylist"},
    {L"ViewHeaderPodcast"},
    {L"ViewHeaderDLNA"},
    {L"ViewHeaderExplorer"},
    {L"ViewHeaderScheduler"},
    {L"ViewHeaderWebMedia"},
    {L"ViewHeaderHandheld"},
    {L"ViewHeaderCD"},
    {L"ViewHeaderLibrary"},
    {L"ViewHeaderLibraryInactive"},
    {L"ViewHeaderReporter"},
    {L"ViewHeaderTelevision"},
};
}   // namespace

// Draws each picture of a strip into a cell of a new one.
static CImagePtr ScaleStrip(IKxImage& strip, KxSize picture, KxSize cell)
{
    const int nCount = strip.GetWidth() / picture.cx;
    CImagePtr pScaled(KxImageApp::CreateImage());
    if (!pScaled->Create(nCount * cell.cx, cell.cy, {}, 0))
        return nullptr;
    for (int n = 0; n < nCount; n++)
        strip.DrawPart(KxRect::At({n * picture.cx, 0}, picture), pScaled.get(), KxRect::At({n * cell.cx, 0}, cell));
    return pScaled;
}

// From the skin, which may have drawn it for this screen, or from a file.
static CImagePtr LoadPicture(const CList& list, IKxSkinService* pSkin, bool& bScale)
{
    IKxSkinElement* pPart = pSkin ? pSkin->GetElement(L"Art", list.m_pPart ? list.m_pPart : list.m_pName, 1) : nullptr;
    IKxImage* pOwn = pPart && pPart->Exists() ? pPart->GetImage() : nullptr;
    if (pOwn && pOwn->HasImage())
    {
        CImagePtr pImage(KxImageApp::CreateImage());
        pImage->CopyFrom(pOwn);
        bScale = pPart->GetScale() == 1;
        return pImage;
    }
    const KxString path = GetResourceFilePath(KxString(L"image:") + list.m_pName, ART);
    return CImagePtr(path.IsEmpty() ? nullptr : KxImageApp::LoadImageFile(path));
}

IKxImage* KxSkinImageList::Load(int nList)
{
    m_loadedSize = {};
    m_itemSize = {};
    if (nList < 0 || nList >= int(std::size(LISTS)))
        return nullptr;
    const CList& list = LISTS[nList];
    CImagePtr pImage;
    bool bScale = list.m_pName != nullptr;   // it is made for scale 1
    if (list.m_pName)
    {
        m_itemSize = list.m_itemSize;
        ScaleSizeForDPI(&m_itemSize);
        pImage = LoadPicture(list, m_pSkin, bScale);
    }
    else
    {
        CSmallIconCache icons;
        m_itemSize = icons.GetIconSize();
        pImage.reset(icons.Load() ? KxImageApp::CreateImage() : nullptr);
        if (pImage)
            pImage->CopyFrom(icons.Load());
    }
    if (!pImage || !pImage->HasImage())
        return nullptr;

    constexpr uint32_t WHITE = 0xFFFFFF;
    const uint32_t nTint =
        list.m_bInactive && m_pSkin ? uint32_t(m_pSkin->GetValue(L"Toolbars", L"InactiveBlendColor", 0x808080)) : WHITE;
    if ((nTint & WHITE) != WHITE)
        pImage->Blend(nTint);
    return FitItems(std::move(pImage), bScale ? list.m_itemSize : m_itemSize, bScale);
}

// The pictures of a strip are squares, if they do not have the size of its items already. A strip without such a size
// may also be a single picture of any shape.
static KxSize GetPictureSize(KxSize strip, KxSize item)
{
    if (item.cy == strip.cy && strip.cx % item.cx == 0)
        return item;
    const bool bSquares = strip.cx > strip.cy && (item.cx > 0 || strip.cx % strip.cy == 0);
    return {bSquares ? strip.cy : strip.cx, strip.cy};
}

// Brings the strip to the size of its items on this screen.
IKxImage* KxSkinImageList::FitItems(CImagePtr pImage, KxSize item, bool bScale)
{
    const KxSize picture = GetPictureSize(pImage->GetSize(), item);
    KxSize cell = m_itemSize;
    if (cell == KxSize{})
        cell = bScale ? KxSize{ScaleForDPI(picture.cx), ScaleForDPI(picture.cy)} : picture;
    if (cell != picture)
        pImage = ScaleStrip(*pImage, picture, cell);
    if (!pImage)
        return nullptr;
    m_loadedSize = pImage->GetSize();
    if (m_itemSize == KxSize{})
        m_itemSize = m_loadedSize;
    else
        pImage->SetItemSize(m_itemSize, 0, 0, 0);
    return pImage.release();
}
