/*
 * Shows the same four tabs in several styles and in a narrow strip, and prints with each drawing
 * where the second tab of the plain strip and its cross are. That strip is therefore the one kept
 * in a member; the others are done with once they are placed and watched.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/KxTabCtrl.h"
#include "Pages.h"

namespace
{
class TabsPage : public GalleryPage
{
public:
    TabsPage() : GalleryPage(L"Tabs") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        AddTabs("Pages", KxTabCtrl::PAGE_TABS, 110, 0, layout);
        m_plain = AddTabs("Plain", KxTabCtrl::PLAIN_TABS, 28, 0, layout);
        AddTabs("Narrow", KxTabCtrl::PLAIN_TABS, 28, 300, layout);
        AddTabs("Split", KxTabCtrl::SPLIT_VIEW_TABS, 32, 0, layout);
    }

    // Where a tab stands depends on the widths of the texts before it.
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override
    {
        if (m_plain)   // else it was removed, as the gallery does on request
        {
            // The rectangles of a tab count from the corner of its strip, so they are moved by
            // that corner to count from the page's: a text at 80 in a strip at 10 is at 90. Tab 1
            // is the second one.
            const KxPoint corner = m_plain->GetRectInParent().GetTopLeft();
            PrintPlace("Second", m_plain->GetTab(1)->m_textRect.GetMoved(corner));
            PrintPlace("SecondCross", m_plain->GetTab(1)->m_closeRect.GetMoved(corner));
        }
        return GalleryPage::OnDraw(pBuffer, rect, pointer);
    }

private:
    KxTypedWndPtr<KxTabCtrl> AddTabs(const std::string& name, int nStyle, int nHeight, int nMaxStripWidth,
                                     CLayoutHelper& layout)
    {
        KxTypedWndPtr<KxTabCtrl> tabs = CreateTabCtrl(nStyle);
        tabs->SetMaxStripWidth(ScaleForDPI(nMaxStripWidth));
        for (const wchar_t* pText : {L"General", L"A longer name", L"Tab", L"Last"})
        {
            auto* pTab = new KxTabCtrlTab(pText);
            // The count is that of the tabs already in, so it is 0 for "General", which alone gets
            // no cross. It is 3 for "Last", which is locked in the split view.
            pTab->m_bCloseButton = tabs->GetTabCount() > 0;
            pTab->m_bLocked = nStyle == KxTabCtrl::SPLIT_VIEW_TABS && tabs->GetTabCount() == 3;
            tabs->InsertTab(pTab, tabs->GetTabCount());
        }
        SetControlRect(tabs, layout.TakeFromTop(ScaleForDPI(nHeight)), false);
        Watch(name, tabs.Get());
        return tabs;
    }

    KxTypedWndPtr<KxTabCtrl> m_plain;
};
}   // namespace

std::unique_ptr<GalleryPage> CreateTabsPage()
{
    return std::make_unique<TabsPage>();
}
