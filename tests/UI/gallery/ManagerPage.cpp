/*
 * Shows two list managers that work on the same entries, which the page owns. The managers ask the
 * page for texts, levels and checks, and call it to add, remove, move or nest. Each of these
 * changes goes to m_entries and ends in OnChanged, which refreshes the other manager and prints
 * the list. The entries form a flat vector, where the level alone tells what lies below what.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/IListManageOwner.h"
#include "KxCoreLib/UI/report/KxListManageWnd.h"
#include "KxCoreLib/system/KxTools.h"
#include "Pages.h"
#include "interfaces/IKxIconService.h"

#include <algorithm>
#include <iostream>
#include <string>
#include <vector>

namespace
{
// Two list managers for one list of plug-ins in racks; the lower one has no room for its buttons.
class ManagerPage : public GalleryPage, public IListManageOwner
{
public:
    ManagerPage() : GalleryPage(L"List manager") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        for (const int nHeight : {300, 110})
        {
            KxTypedWndPtr<KxListManageWnd> manager;
            CreateListManageWnd(manager, this);
            // Set before Refresh, which fills the manager from the entries.
            manager->m_bAllowNesting = manager->m_bCheckBoxes = true;
            manager->SetButtons(true, true, true, false, true, true, true);
            manager->SetWindowPos(layout.TakeFromTop(ScaleForDPI(nHeight)), 0, {});
            manager->Refresh(true, 0);
            Watch(nHeight == 300 ? "Manager" : "Narrow", manager.Get());
            m_managers.push_back(manager);
        }
    }

    int GetCount(KxListManageWnd*) override { return int(m_entries.size()); }
    KxString GetItemText(KxListManageWnd*, int nIndex) override { return m_entries[size_t(nIndex)].m_text; }
    // The first of the two icons is faded where the entry is switched off.
    void GetItemIcons(KxListManageWnd*, int nIndex, KxNumberArray<int>& icons) override
    {
        const int nLock = KxTools::GetIconService()->GetIndex(L"Lock");
        // Entries at the top level have no icons.
        if (m_entries[size_t(nIndex)].m_nLevel == 0)
            return;
        // A negative index asks for the faded form of the icon.
        icons.Add(m_entries[size_t(nIndex)].m_nCheck ? nLock : -nLock);
        icons.Add(nLock);
    }
    void OnItemIconClick(int nRow, int nIcon) override
    {
        std::cout << "icon " << nIcon << " of row " << nRow << std::endl;
    }
    int GetItemLevel(KxListManageWnd*, int nIndex) override { return m_entries[size_t(nIndex)].m_nLevel; }
    int GetItemCheck(KxListManageWnd*, int nIndex) override { return m_entries[size_t(nIndex)].m_nCheck; }
    void OnItemCheckChanged(KxListManageWnd* pManager, int nIndex, int nState) override
    {
        m_entries[size_t(nIndex)].m_nCheck = nState;
        OnChanged(pManager);
    }
    // A negative index means that nothing is selected, and an empty name is printed.
    void OnSelectionChanged(KxListManageWnd*, int nSelection) override
    {
        KxOwnedPtr<char> text;
        (nSelection >= 0 ? m_entries[size_t(nSelection)].m_text : KxString()).ToUTF8(text);
        std::cout << "selected " << text.Get() << std::endl;
    }
    bool AddItem(KxListManageWnd* pManager, int nInsertAt, const KxRect&, int& nNewIndex) override
    {
        // The new entry stands before the one that was at nInsertAt, at the top level and switched
        // on. An index equal to the number of entries appends it.
        m_entries.insert(m_entries.begin() + nInsertAt, {L"New", 0, 1});
        nNewIndex = nInsertAt;
        return OnChanged(pManager);
    }
    bool RemoveItem(KxListManageWnd* pManager, int nIndex, const KxRect&) override
    {
        m_entries.erase(m_entries.begin() + nIndex);
        return OnChanged(pManager);
    }
    // Moves an entry with all below it by rotating the range between the two places. Going down,
    // it lands behind the target and all below that: Rack moved to Equalizer gives Equalizer,
    // Rack, Echo, Reverb, Limiter. Going up, it lands before the target. The target must lie
    // outside the moved block.
    bool MoveItem(KxListManageWnd* pManager, int nFrom, int nTo) override
    {
        const int nFromEnd = GetEnd(nFrom);
        const auto begin = m_entries.begin();
        if (nTo > nFrom)
            std::rotate(begin + nFrom, begin + nFromEnd, begin + GetEnd(nTo));
        else
            std::rotate(begin + nTo, begin + nFrom, begin + nFromEnd);
        return OnChanged(pManager);
    }
    // Moves an entry one level down if the target has the same level, otherwise one level up.
    // Limiter on Equalizer goes from 0 to 1, and Echo on Rack goes from 1 to 0. With bQueryOnly it
    // changes nothing and only tells whether the step is possible.
    bool NestItem(KxListManageWnd* pManager, bool bQueryOnly, int nIndex, int nTarget, int&) override
    {
        const int nStep = nTarget >= 0 && GetItemLevel(nullptr, nTarget) == GetItemLevel(nullptr, nIndex) ? 1 : -1;
        if (GetItemLevel(nullptr, nIndex) + nStep < 0)
            return false;   // what was above it is gone
        // The end is taken once, before any level changes. Asked again after Rack has gone to 1,
        // GetEnd would no longer count Echo as below it.
        for (int n = nIndex, nEnd = GetEnd(nIndex); n < nEnd && !bQueryOnly; n++)
            m_entries[size_t(n)].m_nLevel += nStep;
        return bQueryOnly || OnChanged(pManager);
    }

private:
    struct CEntry
    {
        KxString m_text;
        // An entry lies below the nearest one above it that has a smaller level; 0 is the top.
        int m_nLevel;
        int m_nCheck;
    };

    // Returns the index after the last entry that is deeper than this one without a break: 3 for
    // Rack at 0, and 2 for Echo at 1.
    int GetEnd(int nIndex)   // of the entry with all below it
    {
        int nEnd = nIndex + 1;
        while (nEnd < GetCount(nullptr) && GetItemLevel(nullptr, nEnd) > GetItemLevel(nullptr, nIndex))
            nEnd++;
        return nEnd;
    }

    // Prints "entries Rack -Echo Limiter", with a dash for each level.
    bool OnChanged(const KxListManageWnd* pBy)
    {
        // Passes over the manager that made the change and refreshes the others. The result is
        // true in every case, so the callers can return it as their own success.
        for (const KxTypedWndPtr<KxListManageWnd>& manager : m_managers)
            if (manager.Get() != pBy)
                manager->Refresh(true, -1);
        std::cout << "entries";
        for (const CEntry& entry : m_entries)
        {
            KxOwnedPtr<char> text;
            entry.m_text.ToUTF8(text);
            std::cout << ' ' << std::string(size_t(entry.m_nLevel), '-') << text.Get();
        }
        std::cout << std::endl;
        return true;
    }

    std::vector<KxTypedWndPtr<KxListManageWnd>> m_managers;
    std::vector<CEntry> m_entries{
        {L"Rack", 0, 1}, {L"Echo", 1, 0}, {L"Reverb", 1, 1}, {L"Equalizer", 0, 1}, {L"Limiter", 0, 0}};
};
}   // namespace

std::unique_ptr<GalleryPage> CreateManagerPage()
{
    return std::make_unique<ManagerPage>();
}
