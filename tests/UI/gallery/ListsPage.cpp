#include "Pages.h"

#include "KxCoreLib/UI/report/KxListReportCtrl.h"

namespace
{
// A million rows that are made up when they are shown.
class VirtualList : public KxListReportCtrl
{
public:
    void GetVirtualItemText(int nRow, int nColumn, KxString& text, KxReportCtrlItem* /*pItem*/) override
    {
        text.Format(nColumn == 0 ? L"Row %d" : L"Value %d", nColumn == 0 ? nRow + 1 : nRow * 7 % 1000);
    }
};

class ListsPage : public GalleryPage
{
public:
    ListsPage() : GalleryPage(L"Lists") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        KxListReportCtrl* pSongs = AddList("Songs", new KxListReportCtrl, layout);
        pSongs->SetCheckBoxes(true);
        pSongs->AddColumn(L"Name", KxReportCtrlHeader::ALIGN_LEFT, 190);
        pSongs->AddColumn(L"Plays", KxReportCtrlHeader::ALIGN_LEFT, 70);
        pSongs->AddColumn(L"Kind", KxReportCtrlHeader::ALIGN_LEFT, 90);
        const wchar_t* aNames[] = {L"Nocturne", L"Étude", L"Waltz", L"Prelude", L"Ballade", L"Mazurka"};
        for (int n = 0; n < 60; n++)
        {
            KxString text;
            text.Format(L"%s no. %d", aNames[n % 6], n / 6 + 1);
            pSongs->InsertItem(n, text, -1);
            text.SetNumberInt(n * 37 % 101);
            pSongs->SetItemText(n, 1, text);
            pSongs->SetItemText(n, 2, n % 3 ? L"Piano" : L"Orchestra");
        }

        KxListReportCtrl* pVirtual = AddList("Virtual", new VirtualList, layout);
        pVirtual->m_colors.m_bAlternateRows = true;
        pVirtual->AddColumn(L"Row", KxReportCtrlHeader::ALIGN_LEFT, 150);
        pVirtual->AddColumn(L"Value", KxReportCtrlHeader::ALIGN_LEFT, 150);
        pVirtual->SetItemCount(1000000);
    }

private:
    KxListReportCtrl* AddList(const char* pName, KxListReportCtrl* pList, KxControlsWndFixedSizeLayout& layout)
    {
        pList->m_bBorder = true;
        pList->Create(this, layout.TakeFromTop(180));
        AddControl(pList, true);
        Watch(pName, pList);
        return pList;
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateListsPage()
{
    return std::make_unique<ListsPage>();
}
