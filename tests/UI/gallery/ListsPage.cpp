/*
 * Shows a list of songs that can be edited, searched and dragged into other programs, and a
 * virtual list that stores no texts. The page fills the songs once, while the virtual list is only
 * told its number of rows and makes up each text on request. Dragging prints a line at its start
 * and its end, both for rows that leave the window and for changes to columns and scrolling that
 * OnDraw notices.
 */
#include "Pages.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/DragAndDrop.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

#include <iostream>
#include <utility>

namespace
{
// A million rows that are made up when they are shown.
class VirtualList : public KxListReportCtrl
{
public:
    // Row 0 gives "Row 1" and "Value 0", and row 150 gives "Value 50", as 1050 is cut to three
    // digits. With the 100000 rows set below, the product stays far within an int.
    void GetVirtualItemText(int nRow, int nColumn, KxString& text, KxReportCtrlItem* /*pItem*/) override
    {
        text.Format(nColumn == 0 ? L"Row %d" : L"Value %d", nColumn == 0 ? nRow + 1 : nRow * 7 % 1000);
    }
    void OnColumnClick(int /*nColumn*/) override {}   // nobody sorts them
};

// Its cells can be edited, and have tooltips. Rows are picked with a lasso that starts beside a text, and selected ones
// can be dragged into other programs.
class SongList : public KxListReportCtrl
{
public:
    SongList()
    {
        SetCheckBoxes(true);
        m_bEditingEnabled = true;
        m_bLeftButtonLasso = true;
        m_pTruncationTooltip = std::make_unique<KxReportCtrlTruncationTooltip>(this);
    }

    // Fetches the rectangle from another overload of the base class, which also tells whether the
    // text is cut off. It is converted to screen coordinates here, and the result says if the text
    // is truncated.
    bool GetCellTextRect(KxReportCtrlItem* pItem, int nColumn, bool* /*pMultiLine*/, KxRect* pTextRect) override
    {
        bool bTruncated = false;
        *pTextRect = KxListReportCtrl::GetCellTextRect(pItem, nColumn, &bTruncated);
        ClientToScreen(*pTextRect);
        return bTruncated;
    }
    bool GetCellTooltip(const KxTooltipItem& key, KxString& text, KxOwnedPtr<IKxImage>& /*custom*/,
                        bool& /*bUseThread*/) override
    {
        int nColumn = 0;
        KxReportCtrlItem* pItem = GetKeyItem(key, &nColumn);
        // Only the column of plays has a tooltip, made from two cells of the row: "Étude no. 1 was
        // played 37 times".
        if (!pItem || nColumn != 1)
            return false;
        text.Format(L"%s was played %s times", GetItemText(pItem, 0), GetItemText(pItem, 1));
        return true;
    }
    // Puts the names of the dragged rows into one text, a line each, and offers it to other
    // programs as UTF-8.
    bool BeginDrag(const KxPointerArray<KxReportCtrlItem>& items, const KxPoint& /*point*/) override
    {
        KxString names;
        for (KxReportCtrlItem* pItem : items)
            names += GetItemText(pItem, 0) + L"\n";
        names.ToUTF8(s_dragged);
        const KxWndPtr source = GetNativeParent(true);
        XdndState* pState = source->GetDropCallbacks();
        // A plain function pointer, so the lambda can capture nothing and finds the text in a
        // static member. It hands out a copy made with strdup, whose length leaves out the closing
        // zero.
        pState->m_pGetData = [](XdndState*, unsigned long, unsigned char** ppData, int* pLength, unsigned long)
        {
            *pLength = int(strlen(s_dragged));
            *ppData = reinterpret_cast<unsigned char*>(strdup(s_dragged));
        };
        IKxImage* pImage = nullptr;
        OnEvent76(&pImage);
        // Takes over the picture, if there is one, and must live until xdnd_drag returns, because
        // that gets the bare pointer.
        const std::unique_ptr<IKxImage> image(pImage);
        // Other programs read a plain "text/plain" in an encoding of their own.
        const unsigned long types[] = {XConnection::GetAtom("text/plain;charset=utf-8"),
                                       XConnection::GetAtom("UTF8_STRING"), XConnection::GetAtom("text/plain"), 0};
        std::cout << "dragging" << std::endl;
        // The list of types ends with 0, since no count is passed along.
        xdnd_drag(pState, source.GetHandle(), pImage, pState->m_nDefaultAction, types);
        std::cout << "dragged" << std::endl;
        return true;
    }

private:
    // Shared by all lists of this class, so a new drag replaces the text of the last one.
    static inline KxOwnedPtr<char> s_dragged;
};

// What downloads are called now and then.
constexpr const wchar_t* ODD_NAMES[] = {
    L"<font size=\"1000%\"><font size=\"1000%\"><font size=\"1000%\">\x05D1"
    L"d \x0301\x0301\x05D1</font></font></font>",
    L"Live\x2028"
    L"at the <b>Hall</b> & more",
};

class ListsPage : public GalleryPage
{
public:
    ListsPage() : GalleryPage(L"Lists") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        Add("Find", CreateButton(L"Find"), layout)->AddNotifyCallback(this, NOTIFY_CLICKED, &ListsPage::OnFind);
        KxListReportCtrl* pSongs = AddList("Songs", new SongList, layout);
        m_songs = pSongs;
        pSongs->AddColumn(L"Name", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(NAME_WIDTH));
        pSongs->AddColumn(L"Plays", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(70));
        pSongs->AddColumn(L"Kind", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(90));
        // Each goes in at row 0, so they end up in reverse order above the songs.
        for (const wchar_t* pName : ODD_NAMES)
            pSongs->InsertItem(0, pName);
        const wchar_t* aNames[] = {L"Nocturne", L"Étude", L"Waltz", L"Prelude", L"Ballade", L"Mazurka"};
        // Six names with ten numbers each. For n = 13 the name is "Étude no. 3", the plays are 481
        // % 101 = 77, and the kind is Piano, as only multiples of 3 are for orchestra.
        for (int n = 0; n < 60; n++)
        {
            KxString text;
            text.Format(L"%s no. %d", aNames[n % 6], n / 6 + 1);
            // Read before inserting, so it is the row that the new song gets. The first is 2,
            // after the two odd names.
            const int nRow = pSongs->GetRowCount();
            pSongs->InsertItem(nRow, text);
            text.SetNumberInt(n * 37 % 101);
            pSongs->SetItemText(nRow, 1, text);
            pSongs->SetItemText(nRow, 2, n % 3 ? L"Piano" : L"Orchestra");
        }

        KxListReportCtrl* pVirtual = AddList("Virtual", new VirtualList, layout);
        pVirtual->m_colors.m_bAlternateRows = true;
        pVirtual->AddColumn(L"Row", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(150));
        pVirtual->AddColumn(L"Value", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(150));
        pVirtual->SetItemCount(100000);
    }

    // Tells when a column, its edge or the scroll bar is dragged, and when all are back.
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override
    {
        // The list counts as dragged while the header is tracking, while it is scrolled away from
        // the top, or while the first column differs from its first width. The check of m_songs
        // covers a drawing before the list exists.
        const bool bDragged = m_songs && (m_songs->GetHeader(false)->IsTracking() || m_songs->GetScrollPosY() != 0 ||
                                          m_songs->GetColumnWidth(0) != ScaleForDPI(NAME_WIDTH));
        // Keeps the new state and prints only when it differs from the last one.
        if (bDragged != std::exchange(m_bDragged, bDragged))
            std::cout << (bDragged ? "dragging" : "dragged") << std::endl;
        return GalleryPage::OnDraw(pBuffer, rect, pointer);
    }

private:
    // Used for creating the column and for the comparison in OnDraw. With two different values the
    // page would report dragging from the start.
    static constexpr int NAME_WIDTH = 190;

    void OnFind() { m_songs->ShowFindBar(true); }

    KxListReportCtrl* AddList(const char* pName, KxListReportCtrl* pList, KxControlsWndFixedSizeLayout& layout)
    {
        pList->m_bBorder = true;
        AddNew(pList, layout.TakeFromTop(ScaleForDPI(180)));
        Watch(pName, pList);
        return pList;
    }

    KxTypedWndPtr<KxListReportCtrl> m_songs;
    bool m_bDragged = false;
};
}   // namespace

std::unique_ptr<GalleryPage> CreateListsPage()
{
    return std::make_unique<ListsPage>();
}
