/*
 * Draws one cell into its buffer from the parts that LayOut has placed: images first, then the
 * text, a progress bar after it and a drop-down field over the whole cell. The order matters,
 * because the text step may empty the text rectangle, and the bar takes its start from what that
 * rectangle then holds. Buffer, rectangle and the changes of CustomizeCell have to be in the
 * record before Draw is called. Words the find bar looks for are shown by turning the text into
 * mark-up.
 */
#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>
#include <cstdlib>
#include <memory>

static constexpr int FADED_ICON = 25;   // opacity

// Sizes of a progress bar, in pixels.
static constexpr int MIN_PROGRESS_WIDTH = 10;
static constexpr int MAX_PROGRESS_HEIGHT = 24;

void KxListReportCtrl::CCell::Draw(KxReportCtrlItem* pItem, uint32_t nColor)
{
    // Made before LayOut, which then takes the icons' size from the strip. A strip already set in
    // the cell is used instead of the row's icons.
    const std::unique_ptr<IKxImage> pIcons = m_nColumn == 0 && !m_pIconStrip ? MakeIconStrip(pItem) : nullptr;
    if (pIcons)
        m_pIconStrip = pIcons.get();
    CParts parts = LayOut();
    DrawImages(pItem, parts);
    DrawCellText(parts.text, nColor);
    if (m_nProgress >= 0)
        DrawProgress(
            {GetProgressLeft(parts.text) + ScaleForDPI(5), m_rect.top, m_rect.right - ScaleForDPI(5), m_rect.bottom});
    if (m_bChoiceShown)
        DrawChoice();
    // The strip dies with this call, so the record must not keep pointing to it.
    if (pIcons)
        m_pIconStrip = nullptr;
}

// The row's icons side by side.
std::unique_ptr<IKxImage> KxListReportCtrl::CCell::MakeIconStrip(KxReportCtrlItem* pItem)
{
    const KxSize size = GetIconsSize();
    std::unique_ptr<IKxImage> pStrip(size.cx > 0 ? KxImageApp::CreateImage() : nullptr);
    if (!pStrip || !pStrip->Create(size.cx, size.cy, {}, 0))
        return nullptr;
    const KxNumberArray<int>& icons = pItem->m_aImages;
    // A negative number means the same icon, faded: -12 draws icon 12 at opacity 25 of 255. At
    // scale 1 icons of 16 start at 0, 18 and 36.
    for (int n = 0; n < icons.GetCount(); n++)
        KxTools::GetIconService()->Draw(std::abs(icons[n]), pStrip.get(),
                                        KxRect::At({n * (size.cy + ScaleForDPI(ICON_GAP)), 0}, {size.cy, size.cy}),
                                        icons[n] < 0 ? FADED_ICON : 255);
    return pStrip;
}

void KxListReportCtrl::CCell::DrawImages(KxReportCtrlItem* pItem, const CParts& parts)
{
    IKxImage* pTarget = m_pBuffer->GetImage();
    IKxImage* pRowImages = m_pCtrl->m_pRowImageList ? m_pCtrl->m_pRowImageList.Get() : m_pCtrl->GetImage(IMAGE_ROWS);
    const int nImage = m_pCtrl->GetItemImage(m_nRow);
    if (!parts.image.IsEmpty())
    {
        IKxImage* pChecks = m_pCtrl->GetImage(IMAGE_CHECKS);
        if (m_pCellImage)
            m_pCellImage->Draw(pTarget, parts.image, KX_FIT_PROPORTIONS | KX_FIT_NO_ENLARGING);
        else if (m_pCtrl->m_bRowImages && pRowImages && nImage >= 0)
        {
            // An image of 16 in a place of 24 is drawn at 16 and centred, not enlarged.
            const int nSize = std::min(pRowImages->GetHeight(), parts.image.GetHeight());   // small ones stay sharp
            pRowImages->DrawItem(nImage, pTarget, CLayoutHelper(parts.image).GetCenteredRect(nSize, nSize), 0, 0, 1.0);
        }
        else if (pChecks && !m_pCtrl->m_bRowImages)
            pChecks->DrawItem(std::min(pItem->GetCheckBits(), 2), pTarget, parts.image, 0, 0, 1.0);
    }
    if (!parts.state.IsEmpty())
        DrawStateImage(m_pStateStrip ? m_pStateStrip : pRowImages, parts.state);
    if (!parts.icons.IsEmpty())
        m_pIconStrip->Draw(pTarget, parts.icons, 0);
}

// Works on a copy of the frame, so that highlight and opacity leave the shared strip as it is. In
// a strip 64 wide with 4 frames, index 2 is cut from 32 to 48.
void KxListReportCtrl::CCell::DrawStateImage(IKxImage* pStrip, const KxRect& rect)
{
    const int nWidth = pStrip->GetWidth() / std::max(m_nStateFrames, 1);
    const std::unique_ptr<IKxImage> pFrame(KxImageApp::CreateImage());
    if (!pFrame || !pFrame->Create(nWidth, pStrip->GetHeight(), {}, 0))
        return;
    pStrip->DrawPart(KxRect::At({m_nStateIndex * nWidth, 0}, {nWidth, pStrip->GetHeight()}), pFrame.get(),
                     pFrame->GetBounds());
    IKxSkinService* pSkin = m_bStateHighlight ? KxTools::GetSkin() : nullptr;
    if (pSkin)
        pSkin->Highlight(pFrame.get());
    pFrame->SetOpacity(m_nStateAlpha);
    pFrame->Draw(m_pBuffer->GetImage(), rect, 0);
}

static KxString GetColorDigits(int nIndex)
{
    // Mark-up wants red first, so the outer bytes change places: 0xCC8833 becomes 3388CC.
    const uint32_t nColor = KxTools::GetColor(nIndex);   // blue, green, red
    KxString digits;
    digits.SetNumberUInt((nColor & 0xFF) << 16 | (nColor & 0xFF00) | (nColor >> 16 & 0xFF), 6, 16, 0);
    return digits;
}

// The text as it stands, also where mark-up is read: an invisible character makes each "<" an ordinary one.
static KxString HideMarkup(KxString text)
{
    text.Replace(L"<", L"<\x2060");
    return text;
}

// Where the first of the words begins from there on, and where the longest one that begins there ends; -1: nowhere.
static int FindFirst(const KxString& text, const KxStringArray& words, int nFrom, int& nEnd)
{
    int nFirst = -1;
    for (const KxString& word : words)
    {
        // An empty word is passed over; a match without length would keep the loop in
        // MarkFoundWords from moving on.
        const int nFound = word.IsEmpty() ? -1 : text.FindNoCase(word, nFrom);
        if (nFound < 0 || (nFirst >= 0 && nFound > nFirst))
            continue;
        // For words that begin at the same place the longer wins: in "reinstall", "in" ends at 4
        // and "install" at 9, so 9 stays.
        nEnd = nFound + (nFound == nFirst ? std::max(nEnd - nFound, word.GetLength()) : word.GetLength());
        nFirst = nFound;
    }
    return nFirst;
}

// Marks what the find bar looks for; false when there is nothing of it.
bool KxListReportCtrl::CCell::MarkFoundWords(KxString& text)
{
    if (!m_pCtrl->IsFindBarShown())
        return false;
    KxString open;
    open.Format(L"<font color=\"#%s\" bgcolor=\"#%s\">", GetColorDigits(KX_COLOR_FIELD_SELECTED_TEXT),
                GetColorDigits(KX_COLOR_FIELD_SELECTION));
    KxString marked;
    int nPosition = 0;
    int nEnd = 0;
    // The search runs on the unchanged text and only the copied pieces get invisible characters,
    // so positions stay right.
    for (int nFound; (nFound = FindFirst(text, m_pCtrl->GetFoundWords(), nPosition, nEnd)) >= 0; nPosition = nEnd)
        marked +=
            HideMarkup(text.MidRange(nPosition, nFound)) + open + HideMarkup(text.MidRange(nFound, nEnd)) + L"</font>";
    // A match ends after 0, so 0 here means that none was found, and the text is left as it was.
    if (nPosition == 0)
        return false;
    text = marked + HideMarkup(text.MidToEnd(nPosition));
    return true;
}

void KxListReportCtrl::CCell::DrawCellText(KxRect& rect, uint32_t nColor)
{
    KxString text;
    GetShownText(text);
    // The emptied rectangle also tells GetProgressLeft to start the bar at the cell's left edge.
    if (text.IsEmpty() || m_bNoText)
        rect = {};
    if (rect.IsEmpty())
        return;
    uint32_t nFlags = uint32_t(m_nTextFlags) | (m_bAddFlag ? uint32_t(KX_TEXT_ONE_LINE) : 0u);
    // Marked text has to be read as mark-up, or its font tags would be shown as characters.
    if (!MarkFoundWords(text))
        nFlags |= KX_TEXT_PLAIN;
    m_pBuffer->GetImage()->DrawText(text, &rect, nColor, GetShownFont(m_pCtrl->GetItemFont()).get(), nFlags, -1);
}

// After the text, where there is one. Behind each number of percent it is the same place, so that bars can be compared.
int KxListReportCtrl::CCell::GetProgressLeft(const KxRect& text)
{
    if (text.IsEmpty())
        return m_rect.left;
    // If "5 %" is 20 wide and "100 %" 35, the bar starts from 35 in both rows; a longer text
    // pushes it further.
    return std::max(text.right, text.left + GetTextSize(L"100 %", GetShownFont(m_pCtrl->GetItemFont()).get()).cx);
}

void KxListReportCtrl::CCell::DrawProgress(const KxRect& area)
{
    if (area.GetWidth() <= MIN_PROGRESS_WIDTH)
        return;
    KxRect bar = area.GetDeflated(0, 2);
    if (bar.GetHeight() > MAX_PROGRESS_HEIGHT)
        bar = CLayoutHelper(bar).GetCenteredRect(-1, MAX_PROGRESS_HEIGHT);
    DrawSkinPart(m_pBuffer->GetImage(), bar, L"ProgressBar", L"Back", 0);
    // Multiplied before dividing, to keep whole numbers exact: 45 percent of 200 is 90. Above 100
    // the bar is just full, and at 0 only its back is seen.
    bar.right = bar.left + bar.GetWidth() * std::min(m_nProgress, 100) / 100;
    if (!bar.IsEmpty())
        DrawSkinPart(m_pBuffer->GetImage(), bar, L"ProgressBar", L"Front", 0);
}

void KxListReportCtrl::CCell::DrawChoice()
{
    KxStringArray choices;
    choices.SplitByChar(m_choices, '|');
    KxEditFrameStyle style;
    style.m_bComboBox = style.m_bArrow = true;
    style.m_bHot = m_bHot;
    // With "Low|Mid|High" index 1 shows "Mid"; an index outside the list, such as -1, shows an
    // empty field.
    const bool bValid = m_nChoiceIndex >= 0 && m_nChoiceIndex < choices.GetCount();
    DrawEditFrame(m_pBuffer, m_rect, bValid ? choices[m_nChoiceIndex] : KxString(), style);
}
