/*
 * Packs icons from several sources side by side into one strip and remembers the cell number of
 * each name. Load goes through the sources in a fixed order, and each of them ends in AddImage,
 * which takes the next cell for a new name and paints over the old cell for a known one. MakeRoom
 * lengthens the strip without moving cells, so numbers stay good while icons are added. Reload
 * hands the numbers out afresh, so those kept from before it may then mean other icons.
 */
#include "KxCoreLib/UI/drawing/CSmallIconCache.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/KxSkinImageList.h"
#include "KxCoreLib/UI/drawing/KxSkinSelector.h"
#include "KxCoreLib/files/KxFileFind.h"
#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/formats/KxXMLDocument.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxResourcePath.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxSkinService.h"

#include <memory>

CSmallIconCache::CSmallIconCache()
{
    Load();
}

CSmallIconCache::~CSmallIconCache() = default;

// The picture that a document names the icons of; null when there is none.
static std::unique_ptr<IKxImage> LoadStrip(int nArtKind)
{
    const KxString path = GetResourceFilePath(L"image:SmallIcons", nArtKind);
    return std::unique_ptr<IKxImage>(path.IsEmpty() ? nullptr : KxImageApp::LoadImageFile(path));
}

// Each element is named after an icon and holds its place in the strip.
void CSmallIconCache::AddNamedIcons(const KxString& documentPath, IKxImage* pStrip)
{
    KxXMLDocument document;
    if (!pStrip || documentPath.IsEmpty() || !document.LoadFile(documentPath) || !document.FindElement(L"Images"))
        return;
    // An element Play that holds 3 gives the name Play the fourth square of the strip, as squares
    // count from 0.
    while (document.FindChildElement(nullptr))
        AddImage(document.GetElementName(document.GetChild()), pStrip, false, L"",
                 document.GetElementData(document.GetChild()).ToInt(), true);
}

void CSmallIconCache::AddSkinIcons()
{
    IKxSkinElement* pElement = KxTools::GetSkinPart(L"ART", L"SmallIcons");
    IKxImage* pStrip = pElement ? pElement->GetImage() : nullptr;
    if (!pStrip || !pStrip->HasImage())
        return;
    KxString folder = KxSkinSelector::GetCurrentSkinFolder(KxSkinSelector::STANDARD_VIEW);
    // The file name is joined on by plain concatenation, so the separator has to be there.
    folder.EnsureTrailingChar(L'/');
    AddNamedIcons(folder + L"Images.xml", pStrip);
}

void CSmallIconCache::AddUserIcons()
{
    KxString folder = KxFileSystem::GetDirectoryUserData();
    folder.AppendPath(L"Small Icons");
    folder.EnsureTrailingChar(L'/');
    KxFileFind find(folder);
    KxFileInfo info;
    while (find.FindNextFile(info))
    {
        // A folder, or a file that yields no picture, leaves this null and is passed over.
        const std::unique_ptr<IKxImage> pImage(info.IsFolder() ? nullptr : KxImageApp::LoadImageFile(info.GetPath()));
        if (pImage)
            AddImage(info.GetFilename().GetTitle(), pImage.get(), false, L"", -1, true);
    }
}

IKxImage* CSmallIconCache::Load()
{
    // The strip comes into being with the first icon. As long as no source yields one it stays
    // null, and a further call searches all sources again.
    if (m_strip)
        return m_strip;
    // Has to be set before the first icon is added: MakeRoom sizes the strip by it and AddImage
    // places the cells by it.
    m_cellSize = {ScaleForDPI(16), ScaleForDPI(16)};
    // The loaded strip is a temporary that lives until the end of the statement, long enough for
    // AddNamedIcons to copy from it.
    AddNamedIcons(GetResourceFilePath(L"Images.xml", DEFAULT_RESOURCE), LoadStrip(DEFAULT_ART).get());
    AddNamedIcons(GetResourceFilePath(L"Images.xml", CUSTOM_RESOURCE), LoadStrip(CUSTOM_ART).get());
    AddSkinIcons();
    AddUserIcons();
    return m_strip;
}

void CSmallIconCache::Reload()
{
    // The three go together. A strip left in place would make Load return at once, and names left
    // behind would share cells with the icons numbered from 0 again.
    m_names.RemoveAll();
    m_strip.Reset();
    m_nNextIndex = 0;
    Load();
}

// Makes the strip long enough for the cell. False without the image library.
bool CSmallIconCache::MakeRoom(int nIndex)
{
    constexpr int GROWTH = 16;
    // The first icon makes 16 cells, 256 pixels wide with cells of 16; the one with index 16 makes
    // it 32 cells. One step is enough, since an index is at most one past the last cell in use.
    const int nCells = m_strip ? m_strip->GetWidth() / m_cellSize.cx : 0;
    if (nIndex < nCells)
        return true;
    std::unique_ptr<IKxImage> pNew(KxImageApp::CreateImage());
    if (!pNew || !pNew->Create((nCells + GROWTH) * m_cellSize.cx, m_cellSize.cy, {}, 0))
        return false;
    if (m_strip)
    {
        // The old cells are copied before Set below gives up the old strip. The mode is set on
        // that old strip, so it need not be put back.
        m_strip->SetDrawMode(KX_DRAW_REPLACE);
        m_strip->Draw(pNew.get(), m_strip->GetBounds(), 0);
    }
    // Needed for each new strip, because DrawIcon picks cells by number alone.
    pNew->SetItemSize(m_cellSize, 0, 0, 0);
    m_strip.Set(pNew.release(), KxOwnedPtr<IKxImage>::OWNED);
    return true;
}

int CSmallIconCache::AddImage(const KxString& name, IKxImage* pSource, bool bReserve, const KxString& file,
                              int nSourceIndex, bool bReplace)
{
    if (!pSource && !bReserve && file.IsEmpty())
        return 0;
    const auto* pKnown = m_names.Lookup(name);
    if (pKnown && !bReplace)
        return -1;
    const int nIndex = pKnown ? pKnown->m_value : m_nNextIndex;
    // The name is recorded only once its cell exists, so a failure here leaves the names and the
    // counter as they were.
    if (!MakeRoom(nIndex))
        return -1;
    if (!pKnown)
    {
        m_names.SetAt(name, nIndex);
        m_nNextIndex++;
    }

    const KxRect cell = KxRect::At({nIndex * m_cellSize.cx, 0}, m_cellSize);
    const std::unique_ptr<IKxImage> pLoaded(pSource || bReserve ? nullptr : KxImageApp::LoadImageFile(file));
    IKxImage* pImage = pSource ? pSource : pLoaded.get();
    // Clears what a replaced icon left in the cell. When a file yields no picture and nothing is
    // to be reserved, the cell keeps its content.
    if (pImage || bReserve)
        m_strip->FillRect(cell, 0, 0, 255);
    if (!pImage)
        return nIndex;
    // A picture loaded from a file is taken whole, whatever nSourceIndex says.
    if (!pSource || nSourceIndex == -1)
        pImage->Draw(m_strip, cell, 0);
    else
    {
        // The squares are as wide as the strip is high: with a height of 16, index 3 takes the
        // pixels from 48 to 64 and fits them to the cell.
        const int nSide = pImage->GetHeight();
        pImage->DrawPart(KxRect::At({nSourceIndex * nSide, 0}, {nSide, nSide}), m_strip, cell);
    }
    return nIndex;
}

int CSmallIconCache::FindImage(const KxString& name) const
{
    const auto* pKnown = m_names.Lookup(name);
    return pKnown ? pKnown->m_value : -1;
}

bool CSmallIconCache::DrawIcon(int nIndex, IKxImage* pDestination, const KxRect& rect, int nOpacity)
{
    if (!pDestination || rect.IsEmpty())
        return false;
    // Without a strip nothing is drawn and the answer is still true; false is kept for a missing
    // destination or an empty rectangle.
    if (!Load())
        return true;
    // The opacity belongs to the strip that all icons share, so it goes back to 255 or later
    // drawing from the strip would be faded too.
    m_strip->SetOpacity(nOpacity);
    m_strip->DrawItem(nIndex, pDestination, rect, 0, 1, 1.0);
    m_strip->SetOpacity(255);
    return true;
}

IKxImage* CSmallIconCache::GetSystemIcon(int nIcon)
{
    // The position of SystemIcons in the table of KxSkinImageList; a row put in before it there
    // moves this number.
    constexpr int SYSTEM_ICONS = 22;
    constexpr int SIDE = 48;
    const std::unique_ptr<IKxImage> pList(KxSkinImageList(KxTools::GetSkin(false)).Load(SYSTEM_ICONS));
    // The strip must reach past the wanted icon: number 3 needs a width of at least 192.
    if (nIcon < 0 || nIcon > 3 || !pList || pList->GetHeight() != SIDE || pList->GetWidth() < (nIcon + 1) * SIDE)
        return nullptr;
    std::unique_ptr<IKxImage> pIcon(KxImageApp::CreateImage());
    if (!pIcon->Create(SIDE, SIDE, {}, 0))
        return nullptr;
    pList->DrawPart(KxRect::At({nIcon * SIDE, 0}, {SIDE, SIDE}), pIcon.get(), pIcon->GetBounds());
    return pIcon.release();
}
