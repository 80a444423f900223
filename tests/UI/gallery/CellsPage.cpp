/*
 * Shows a list whose cells carry more than text, and a tree whose groups use different classes of
 * items. The page creates both controls and fills in captions and texts, while overrides supply
 * the rest. The list decorates a cell in CustomizeCell from nothing but its row and column, and
 * the tree picks the class of a new item in CreateItem by looking at the parent.
 */
#include "Pages.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/report/KxListReportCtrlCell.h"
#include "KxCoreLib/UI/report/KxMediaRootReportCtrlItem.h"
#include "KxCoreLib/UI/report/KxRootReportCtrlItem.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxImage.h"

namespace
{
// Used as column numbers, so the order must match the captions that the page adds to the list.
enum Column
{
    NAME,
    MOOD,
    LOADED,
    QUALITY,
    LINK
};

// Everything that a cell can show beside a plain text.
class CellList : public KxListReportCtrl
{
public:
    CellList() : m_moods(KxImageApp::CreateImage())
    {
        const int nSize = ScaleForDPI(16);
        const uint32_t aColors[] = {0x3030D0, 0x30B0E0, 0x40A040};
        // One strip holds the three pictures side by side: with nSize 16 it is 48 by 16, and
        // picture 2 starts at 32. Deflating by 2 keeps the colours apart.
        m_moods->Create(3 * nSize, nSize, {}, 0);
        for (int n = 0; n < 3; n++)
            m_moods->FillRect(KxRect::At({n * nSize, 0}, {nSize, nSize}).GetDeflated(2, 2), aColors[n], 255, 0);
        m_bRowImages = true;
        UseSmallIconImages();
    }

    void CustomizeCell(CCell& cell) override
    {
        // Highlights the whole of row 1, as the column is not asked.
        cell.m_bHighlight = cell.m_nRow == 1;
        if (cell.m_nColumn == NAME && cell.m_nRow == 2)
            cell.GetFont(true)->m_nWeight = 700;
        else if (cell.m_nColumn == MOOD)
            cell.SetStateImage(m_moods.get(), cell.m_nRow % 3, 255, CCell::STATE_CENTER, true, 3);
        else if (cell.m_nColumn == LOADED)
            cell.m_nProgress = cell.m_nRow * 25;
        else if (cell.m_nColumn == LINK)
            cell.MakeLink();
        // The choices are set for cells of all columns, but this flag is true for QUALITY alone.
        cell.m_bChoiceShown = cell.m_nColumn == QUALITY;
        cell.m_choices = L"Low|Medium|High";
        // Stays within the three choices: row 4 gives 1, which is Medium.
        cell.m_nChoiceIndex = cell.m_nRow % 3;
    }

private:
    std::unique_ptr<IKxImage> m_moods;
};

// Groups with rows, and with tiles that open below their row.
class GroupTree : public KxReportCtrl
{
public:
    // A group is told by its missing parent, and a row of tiles by the text of its group. Renaming
    // the caption "Tiles" in the page would therefore turn its rows into ordinary ones. Items
    // below a row get the class of the base.
    KxReportCtrlItem* CreateItem(KxReportCtrlItem* pParent) override
    {
        if (!pParent)
            return new KxRootReportCtrlItem(this);
        if (GetItemText(pParent, 0) == L"Tiles")
            return new KxMediaRootReportCtrlItem(this);
        return KxReportCtrl::CreateItem(pParent);
    }
};

class CellsPage : public GalleryPage
{
public:
    CellsPage() : GalleryPage(L"Cells") {}

    int GetFixedWidth() override { return ScaleForDPI(600); }

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        auto* pCells = new CellList;
        Add("Cells", pCells, 170, layout);
        for (const wchar_t* pCaption : {L"Name", L"Mood", L"Loaded", L"Quality", L"Link"})
            pCells->AddColumn(pCaption, KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(110));
        for (int n = 0; n < 6; n++)
        {
            pCells->InsertItem(n, FormatString(L"Song %d", n), n % 4);
            // The same n * 25 that CustomizeCell uses for the progress, so text and progress
            // agree: row 3 has 75 in both.
            pCells->SetItemText(n, LOADED, FormatString(L"%d %%", n * 25));
            pCells->SetItemText(n, LINK, L"more");
        }

        auto* pGroups = new GroupTree;
        Add("Groups", pGroups, 260, layout);
        for (const wchar_t* pName : {L"Rows", L"Tiles"})
        {
            KxReportCtrlItem* pGroup = pGroups->AddItem(pName, nullptr, -1, 0, KXRP_END);
            for (int n = 0; n < 4; n++)
            {
                KxReportCtrlItem* pRow = pGroups->AddItem(FormatString(L"Item %d", n), pGroup, n, 0, KXRP_END);
                for (int nBelow = 0; nBelow < 2; nBelow++)
                    pGroups->KxReportCtrl::AddItem(FormatString(L"Below %d", n), pRow, -1, 0, KXRP_END);
            }
            pGroups->ExpandItem(pGroup, 1, false);
        }
    }

private:
    // Hides the template of the base class: here the height is given by the caller instead of
    // being left to PlaceControlTop.
    void Add(const char* pName, KxReportCtrl* pCtrl, int nHeight, CLayoutHelper& layout)
    {
        pCtrl->m_bBorder = true;
        AddNew(pCtrl, layout.TakeFromTop(ScaleForDPI(nHeight)));
        Watch(pName, pCtrl);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateCellsPage()
{
    return std::make_unique<CellsPage>();
}
