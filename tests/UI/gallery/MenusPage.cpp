/*
 * Puts up six buttons, each of which opens a popup menu of a different kind, and prints what came
 * of it to standard output. One click handler serves all the buttons: it goes by the caption of
 * the clicked one, has the matching function append the entries, tracks the menu and prints the
 * choice. While the menu is open it calls back into the page, which prints each opening, fills one
 * submenu on demand and flips the check mark of an entry that keeps the menu open.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/popups/menu/IKxMenuCallback.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/popups/menu/KxMenuPopupWindow.h"
#include "Pages.h"

#include <iostream>

// Each button opens a menu. A line tells what was chosen: chosen 12 "File\Recent\" 1 2 3.
namespace
{
// A field inside a menu, which deletes it.
class EmbeddedEdit : public KxMenuPopupWindow
{
public:
    // The base destructor can no longer reach this class's override, so the field has to be
    // released here.
    ~EmbeddedEdit() override { EmbeddedEdit::DestroyChildWindow(); }

    KxWndPtr CreateChildWindow(const KxWndPtr& parent) override
    {
        // The caller gets a pointer to the same control, but deleting it stays with
        // DestroyChildWindow().
        m_pEdit = new KxEditCtrl;
        m_pEdit->Create(parent);
        m_pEdit->SetText(L"text", KxEditCtrl::SILENT, false);
        return m_pEdit;
    }
    KxSize GetPreferredSize(const KxSizeQuery& /*query*/) override
    {
        // The width is fixed, the height is what the field asks for. Without a field, before its
        // creation and after its destruction, the height is 0.
        return {ScaleForDPI(150), m_pEdit ? m_pEdit->GetPreferredSize({}).cy : 0};
    }
    void OnFirstPlaced() override {}
    void ApplySelection() override {}
    // Can run more than once, as the destructor calls it too. The exchange leaves null behind, so
    // a second call finds nothing to destroy or delete.
    void DestroyChildWindow() override
    {
        if (m_pEdit)
            m_pEdit->DestroyWindow();
        delete std::exchange(m_pEdit, nullptr);
    }

private:
    KxEditCtrl* m_pEdit = nullptr;
};

class MenusPage : public GalleryPage, public IKxMenuCallback
{
public:
    MenusPage() : GalleryPage(L"Menus") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        AddMenu("Plain", layout);
        AddMenu("Levels", layout);
        AddMenu("Titles", layout);
        AddMenu("Many", layout);
        AddMenu("Embedded", layout);
        AddMenu("Filled", layout);
    }

    bool OnMenuOpening(KxMenuInfoEx& info) override
    {
        std::cout << "opening " << info.m_nID << std::endl;
        // The submenu "More" is appended empty under the number 1 and gets its entry here, before
        // it shows.
        if (info.m_nID == 1)
            info.m_pMenu->AppendItem(2, L"Filled on demand", KXMI_KEEP_OPEN, 0, nullptr);
        return true;
    }
    bool OnKeepOpenItem(KxMenuItem* pItem) override
    {
        // The entry starts without the check mark, so the first choice sets it and the second
        // takes it away again.
        pItem->m_nFlags ^= KXMI_CHECKED;
        std::cout << "kept open " << pItem->m_nID << ' ' << pItem->HasFlag(KXMI_CHECKED) << std::endl;
        return true;
    }

private:
    // The name serves three times: for the gallery, as the caption, and through the caption as the
    // key that OnButton() compares.
    void AddMenu(const char* pName, CLayoutHelper& layout)
    {
        KxString text;
        text.SetUTF8(pName);
        Add(pName, CreateButton(text), layout)->AddNotifyCallback(this, NOTIFY_CLICKED, &MenusPage::OnButton);
    }

    void OnButton(KxCallbackParams& params)
    {
        const KxWndPtr button = params.m_pWindow;
        const KxString name = button.GetWindowText();
        KxMenuManager manager;
        IKxMenu* pMenu = manager.CreateRootMenu(this, this);
        // These texts have to equal the names given to AddMenu(). What matches none of them, here
        // "Filled", gets the submenu that OnMenuOpening() fills.
        if (name == L"Plain")
            FillPlain(pMenu);
        else if (name == L"Levels")
            FillLevels(pMenu);
        else if (name == L"Titles")
            FillTitles(pMenu);
        else if (name == L"Many")
            FillMany(pMenu);
        else if (name == L"Embedded")
            FillEmbedded(pMenu);
        else
            pMenu->AppendSubMenu(L"More", 1, false, 0, nullptr);

        const KxRect anchor = button->GetWindowRect();
        // The page can be closed while the menu is tracked, so the probe is made before that.
        // Afterwards the lines up to the check use local objects only, and the button is asked for
        // the focus only if the page's window is still there.
        const KxWndDeleteProbe probe(this);
        bool bCancelled = false;
        const KxMenuInfoEx chosen =
            manager.TrackPopupMenu({anchor.left, anchor.bottom}, {anchor.left, anchor.bottom}, &bCancelled);
        KxOwnedPtr<char> path;
        chosen.m_strPath.ToUTF8(path);
        std::cout << "chosen " << chosen.m_nID << " \"" << path.Get() << '"';
        for (const int64_t nValue : chosen.m_aryPathData)
            std::cout << ' ' << nValue;
        std::cout << (bCancelled ? " cancelled" : "") << std::endl;
        if (probe.IsWindow())
            std::cout << "focus " << button->IsFocused() << std::endl;
    }

    static void FillPlain(IKxMenu* pMenu)
    {
        pMenu->AppendSeparator();
        pMenu->AppendItem(1, L"Undo\tCtrl+Z", 0, 0, nullptr);
        pMenu->AppendSeparator();
        pMenu->AppendItem(2, L"Copy\tCtrl+C", 0, 0, nullptr);
        // Position 0 puts this in front of the separator that was appended first.
        pMenu->InsertItem(0, 3, L"Paste\tCtrl+V", KXMI_DISABLED, 0, nullptr, nullptr);
        pMenu->AppendSeparator();
        // Position 99 lies far beyond the six entries that are there by now.
        pMenu->InsertItem(99, 4, L"Check spelling", KXMI_CHECKED, 0, nullptr, L"What the item does");
        pMenu->AppendItem(5, L"Ärger && Ruhe & Rast", 0, 0, nullptr);
    }

    static void FillLevels(IKxMenu* pMenu)
    {
        pMenu->AppendItem(1, L"First", 0, 1, nullptr);
        // AppendSubMenu() returns the inner menu, so entries are appended to it and not to pMenu.
        // The fourth arguments count on from the submenu's own: 20 has 21 to 23 below it, 30 has
        // 31.
        IKxMenu* pInner = pMenu->AppendSubMenu(L"Second", -1, false, 20, nullptr);
        pInner->AppendItem(21, L"Inner one", 0, 21, nullptr);
        pInner->AppendItem(22, L"Inner two", 0, 22, nullptr);
        pInner->AppendItemByPath(23, L"Deep\\Deeper\\Deepest", 0, 23, nullptr, false);
        pMenu->AppendSubMenu(L"Command too", 3, true, 30, nullptr)->AppendItem(31, L"Below", 0, 31, nullptr);
        pMenu->AppendItem(4, L"Last", 0, 4, nullptr);
    }

    static void FillTitles(IKxMenu* pMenu)
    {
        pMenu->AppendItem(1, L"Before", 0, 0, nullptr);
        pMenu->AppendTitle(L"Title");
        pMenu->AppendItem(2, L"After it", 0, 0, nullptr);
        pMenu->AppendItem(3,
                          L"A text that is so long that it has to go on in the next line, and then perhaps also in the "
                          L"one that follows after that",
                          KXMI_LONG_TEXT, 0, nullptr);
    }

    static void FillMany(IKxMenu* pMenu)
    {
        // Enough entries to outgrow a usual screen. The number is the entry's ID, its data and
        // part of its text, so a printed choice is easy to check.
        for (int n = 1; n <= 200; n++)
            pMenu->AppendItem(n, FormatString(L"Item %d", n), 0, n, nullptr);
    }

    static void FillEmbedded(IKxMenu* pMenu)
    {
        pMenu->AppendItem(1, L"Above", 0, 0, nullptr);
        // No pointer is kept, as the menu deletes the object.
        pMenu->AppendChildWindow(new EmbeddedEdit, true);
        pMenu->AppendItem(2, L"Below", 0, 0, nullptr);
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateMenusPage()
{
    return std::make_unique<MenusPage>();
}
