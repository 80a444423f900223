/*
 * Shows two sheets of forty entries each, one with four tiles to a row and one that is turned page
 * by page. They differ only in what is set before Fill(), which creates the window and adds the
 * entries.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrl.h"
#include "Pages.h"

namespace
{
class TilesPage : public GalleryPage
{
public:
    TilesPage() : GalleryPage(L"Tiles and pages") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        auto* pTiles = new KxReportCtrl;
        pTiles->SetItemsPerRow(4);
        Fill("Tiles", pTiles, L"Tile %d", layout);
        auto* pPages = new KxReportCtrl;
        pPages->m_bPaged = true;   // the wheel and the keys turn them
        Fill("Pages", pPages, L"Page %d", layout);
    }

private:
    // The format needs exactly one %d, which takes the numbers 1 to 40. At four to a row the tiles
    // make ten rows.
    void Fill(const char* pName, KxReportCtrl* pSheet, const wchar_t* pFormat, CLayoutHelper& layout)
    {
        pSheet->m_bBorder = true;
        AddNew(pSheet, layout.TakeFromTop(ScaleForDPI(180)));
        for (int n = 1; n <= 40; n++)
            pSheet->AddItem(FormatString(pFormat, n), nullptr, -1, 0, KXRP_END);
        Watch(pName, pSheet);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateTilesPage()
{
    return std::make_unique<TilesPage>();
}
