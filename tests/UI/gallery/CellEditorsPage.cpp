/*
 * Shows a list whose rows each open another kind of editor in their second column, and prints what
 * happens to standard output, where a test can read it. A click or Return leads to Edit, the list
 * then asks CreateEditor for the editor, and notifications and new values are printed on their way
 * to the base class. The first drawing prints where the cells are.
 */
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "Pages.h"

#include <iostream>

static std::ostream& operator<<(std::ostream& stream, const KxString& text)
{
    KxOwnedPtr<char> bytes;
    text.ToUTF8(bytes);
    return stream << bytes.Get();
}

namespace
{
// A row for each kind of editor, edited with a click or with Return. Prints "opened 1" for an editor, "editor Combo 3
// 0" for what it tells, "cell Combo text." for the new value of a cell, and where the values stand.
class EditorList : public KxListReportCtrl
{
public:
    EditorList()
    {
        m_bEditingEnabled = true;
        m_bBorder = true;
    }

    bool ProcessClick(KxReportCtrlItem* pItem, const KxPoint& point) override
    {
        // The base class may delete the list while it handles the click. The probe is asked first,
        // so no member is used after that. A click that already opened an editor, or hit no row,
        // keeps the base class's answer.
        const KxWndDeleteProbe probe(this);
        const bool bUsed = KxListReportCtrl::ProcessClick(pItem, point);
        return probe.IsWindow() && pItem && !HasActiveEditor(true) ? Edit(pItem) : bUsed;
    }
    bool ProcessKey(uint32_t nKey, bool bFromChar) override
    {
        // While an editor is open, Return belongs to the base class and must not start another
        // edit.
        if (nKey != KEY_RETURN || HasActiveEditor(true))
            return KxListReportCtrl::ProcessKey(nKey, bFromChar);
        return Edit(GetSelectedItem(false));
    }
    bool CanEditCell(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override
    {
        // Only the values can be edited. The names in column 0 stay as they are, since the printed
        // lines identify the rows by them.
        return nColumn == 1 && KxListReportCtrl::CanEditCell(items, nColumn);
    }
    CUniversalEditCtrl* CreateEditor(const KxPointerArray<KxReportCtrlItem>& items, int nColumn) override
    {
        auto* pEditor = new CUniversalEditCtrl();
        // The index of the row serves as the kind of editor: Combo is the third row and gets kind
        // 2. The rows must therefore stay in the order of the kinds.
        pEditor->CreateEditor(GetItemIndex(items[0]), this);
        KxStringArray choices;
        choices.Split(L"One|Two|Three|Four", L"|");
        pEditor->SetValue(GetEditValue(items[0], nColumn), &choices);
        return pEditor;
    }
    bool OnEditNotification(CUniversalEditCtrl* pEditor, int nCode, int nKey) override
    {
        // Printed before the base class acts on the notification, while m_pEditItem still tells
        // the row.
        std::cout << "editor " << GetItemText(m_pEditItem, 0) << ' ' << nCode << ' ' << nKey << std::endl;
        return KxListReportCtrl::OnEditNotification(pEditor, nCode, nKey);
    }
    bool ApplyEditValue(const KxPointerArray<KxReportCtrlItem>& items, int nColumn, const KxString& value) override
    {
        std::cout << "cell " << GetItemText(items[0], 0) << ' ' << value << '.' << std::endl;
        return KxListReportCtrl::ApplyEditValue(items, nColumn, value);
    }
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override
    {
        const bool bDrawn = KxListReportCtrl::OnDraw(pBuffer, rect, pointer);
        KxRect place;
        // Runs for the first drawing only and stops at the first row without a cell rectangle. The
        // places go through screen coordinates to those of the top-level window.
        for (int n = 0; !m_bAnnounced && n < GetRowCount() && GetCellRectAt(n, 1, &place); n++)
        {
            ClientToScreen(place);
            GetTopLevelWindow()->ScreenToClient(place);
            std::cout << "place " << GetItemText(GetItemAt(n), 0) << ' ' << place.left << ' ' << place.top << ' '
                      << place.GetWidth() << ' ' << place.GetHeight() << std::endl;
        }
        m_bAnnounced = true;
        return bDrawn;
    }

private:
    bool Edit(KxReportCtrlItem* pItem)
    {
        const bool bOpened = BeginEditItem(pItem, 1, false);
        // A bool prints as 1 or 0, which gives the "opened 1" that tests wait for, and endl sends
        // it out at once.
        std::cout << "opened " << bOpened << std::endl;
        return bOpened;
    }

    bool m_bAnnounced = false;
};

class CellEditorsPage : public GalleryPage
{
public:
    CellEditorsPage() : GalleryPage(L"Cells with editors") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        EditorList* pList = AddNew<EditorList>(layout.TakeFromTop(ScaleForDPI(400))).Get();
        Watch("Cells", pList);
        pList->AddColumn(L"Editor", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(130));
        pList->AddColumn(L"Value", KxReportCtrlHeader::ALIGN_LEFT, ScaleForDPI(200));
        // INT_MAX puts each row at the end, so the rows keep this order. They all start with Two,
        // on which the expected values in the tests build.
        for (const wchar_t* pName :
             {L"Edit", L"Lines", L"Combo", L"List", L"DropDownList", L"CheckList", L"ChoiceList", L"CheckBox"})
            pList->SetItemText(pList->InsertItem(INT_MAX, pName), 1, L"Two");
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateCellEditorsPage()
{
    return std::make_unique<CellEditorsPage>();
}
