/*
 * Tests the rows behind the report control without any window: their order, expansion, selection,
 * checks, texts, sorting and search. One test applies random changes both to the tree and to a
 * simple model of it and compares the two after each step. Another lets the tree's own hooks
 * delete rows in the middle of operations and checks that its counts still agree with a walk. The
 * rest build small trees by hand, and those that sort, match or search texts load the tools
 * library first through the ReportTexts fixture.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/TemporaryHome.h"
#include "tests/text/PrintKxString.h"

#include <algorithm>
#include <gmock/gmock.h>
#include <memory>
#include <random>
#include <vector>

using testing::ElementsAre;

namespace
{

using Items = KxPointerArray<KxReportCtrlItem>;

// What a person would write down of a tree: names in their order, what is open and what is selected.
struct Node
{
    // The tree's row holds the same number in m_nData, which is how the two sides are compared.
    uint64_t m_nName = 0;
    Node* m_pParent = nullptr;
    KxReportCtrlItem* m_pItem = nullptr;
    bool m_bExpanded = false;
    std::vector<std::unique_ptr<Node>> m_children;

    // Needs a parent, so it must not be called on the root, whose m_pParent is null.
    size_t GetIndex() const
    {
        const auto& siblings = m_pParent->m_children;
        return size_t(std::find_if(siblings.begin(), siblings.end(), [this](auto& p) { return p.get() == this; }) -
                      siblings.begin());
    }
    // Lists a node before its children, the order in which the tree walks its rows. With
    // bExpandedOnly a closed child is still listed, and only what lies beneath it is left out.
    void Collect(std::vector<Node*>& nodes, bool bExpandedOnly)
    {
        for (const auto& pChild : m_children)
        {
            nodes.push_back(pChild.get());
            if (pChild->m_bExpanded || !bExpandedOnly)
                pChild->Collect(nodes, bExpandedOnly);
        }
    }
};

// Makes the same change to a KxReportCtrlData and to a tree of Nodes, then compares them. Step
// makes one random change and Check does the comparing. The seed fixes the sequence, so a failure
// can be repeated.
class TreeAndModel
{
public:
    explicit TreeAndModel(unsigned nSeed) : m_random(nSeed)
    {
        // The model knows nothing of rows that open or become selected by themselves, so both
        // habits are switched off.
        m_tree.SetAutoExpand(false);
        m_tree.SetSelectNeighbourOnDelete(false);
    }

    void Step()
    {
        std::vector<Node*> nodes;
        m_root.Collect(nodes, false);
        Node* pNode = nodes.empty() ? &m_root : nodes[Pick(nodes.size())];
        const size_t nChoice = Pick(16);
        // Under 5 nodes this only inserts, so the other actions get a real node and not the root.
        // From 150 nodes on the choices 0 to 3 fall through to Delete, which then takes 5 of 16
        // steps instead of 1, and the tree shrinks again.
        if (nodes.size() < 5 || (nChoice < 4 && nodes.size() < 150))
            Insert(Pick(3) == 0 ? &m_root : pNode);
        else if (nChoice < 5)
            Delete(pNode);
        else if (nChoice < 8)
            Move(pNode);
        else if (nChoice < 11)
            Expand(pNode);
        else
            Select(pNode);
    }

    // A failed ASSERT returns from this method only. The caller has to look for a fatal failure
    // itself.
    void Check()
    {
        std::vector<Node*> all;
        m_root.Collect(all, false);
        std::vector<Node*> open;
        m_root.Collect(open, true);
        ASSERT_EQ(m_tree.GetItemCount(), int(all.size()));
        ASSERT_EQ(Walk(true), GetNames(all));
        ASSERT_EQ(Walk(false), GetNames(open));
        std::vector<uint64_t> back = GetNames(open);
        std::reverse(back.begin(), back.end());
        ASSERT_EQ(WalkBack(), back);

        Items selected;
        m_tree.GetSelectedItems(selected);
        std::vector<uint64_t> names;
        for (KxReportCtrlItem* pItem : selected)
            names.push_back(pItem->m_nData);
        // m_selected is in the order of selecting, but the tree reports its selection from top to
        // bottom. Going through all nodes gives the expected names that same order.
        std::vector<uint64_t> expected;
        for (Node* pNode : all)
            if (std::count(m_selected.begin(), m_selected.end(), pNode))
                expected.push_back(pNode->m_nName);
        ASSERT_EQ(names, expected);
    }

private:
    size_t Pick(size_t nCount) { return m_random() % nCount; }

    void Insert(Node* pParent)
    {
        auto pNew = std::make_unique<Node>();
        pNew->m_nName = ++m_nLastName;
        pNew->m_pParent = pParent;
        const size_t nCount = pParent->m_children.size();
        const size_t nIndex = Pick(nCount + 1);
        // With three children, index 3 becomes KXRP_END, 0 becomes KXRP_FIRST and 2 means after
        // the child at index 1. In an empty parent index 0 is also the end, and KXRP_END wins.
        const intptr_t nPosition = nIndex == nCount ? intptr_t(KXRP_END)
                                   : nIndex == 0    ? intptr_t(KXRP_FIRST)
                                                    : KxReportCtrlData::After(pParent->m_children[nIndex - 1]->m_pItem);
        // The model's root has no item, so a top-level row is added with a null parent.
        pNew->m_pItem = m_tree.AddItem(pParent->m_pItem, L"", -1, pNew->m_nName, nPosition);
        pParent->m_children.insert(pParent->m_children.begin() + std::ptrdiff_t(nIndex), std::move(pNew));
    }

    void Delete(Node* pNode)
    {
        // The node goes with everything under it. Those pointers must leave m_selected before the
        // erase at the end frees the nodes, or the selection would point at freed memory.
        std::vector<Node*> gone{pNode};
        pNode->Collect(gone, false);
        std::erase_if(m_selected, [&](Node* p) { return std::count(gone.begin(), gone.end(), p) > 0; });
        KxReportCtrlItem* pItem = pNode->m_pItem;
        EXPECT_TRUE(m_tree.DeleteItem(pItem));
        // Deleting the same row again must be refused, so the tree has to recognise a pointer
        // whose row is gone.
        EXPECT_FALSE(m_tree.DeleteItem(pItem));
        Node* pParent = pNode->m_pParent;
        pParent->m_children.erase(pParent->m_children.begin() + std::ptrdiff_t(pNode->GetIndex()));
    }

    void Move(Node* pNode)
    {
        auto& siblings = pNode->m_pParent->m_children;
        const size_t nFrom = pNode->GetIndex();
        // The target counts positions after the node has been taken out. Moving a from 0 to 2 in
        // "a b c" leaves "b c" and then gives "b c a".
        const size_t nTo = Pick(siblings.size());
        m_tree.MoveItem(pNode->m_pItem, int(nTo), false);
        auto pMoving = std::move(siblings[nFrom]);
        siblings.erase(siblings.begin() + std::ptrdiff_t(nFrom));
        siblings.insert(siblings.begin() + std::ptrdiff_t(nTo), std::move(pMoving));
    }

    void Expand(Node* pNode)
    {
        const bool bExpand = Pick(3) > 0;
        // A row without children can't be opened or closed, and one that is already in the wanted
        // state doesn't change. ExpandItem must return false for both, and the model keeps its
        // flag.
        const bool bChanges = !pNode->m_children.empty() && pNode->m_bExpanded != bExpand;
        EXPECT_EQ(m_tree.ExpandItem(pNode->m_pItem, bExpand, false), bChanges);
        if (bChanges)
            pNode->m_bExpanded = bExpand;
    }

    void Select(Node* pNode)
    {
        // The iterator stays usable in the cases below because m_selected isn't touched before the
        // erase.
        const auto found = std::find(m_selected.begin(), m_selected.end(), pNode);
        const bool bSelected = found != m_selected.end();
        switch (Pick(4))
        {
        case 0:
            // Without adding, the new row replaces the whole selection; the next case adds to it,
            // and selecting a row twice must not count twice.
            m_tree.SelectItem(pNode->m_pItem, false, KXRS_SELECT, false);
            m_selected = {pNode};
            break;
        case 1:
            m_tree.SelectItem(pNode->m_pItem, true, KXRS_SELECT, false);
            if (!bSelected)
                m_selected.push_back(pNode);
            break;
        case 2:
            m_tree.ToggleItemSelection(pNode->m_pItem, true);
            if (bSelected)
                m_selected.erase(found);
            else
                m_selected.push_back(pNode);
            break;
        default:
            m_tree.DeselectItem(pNode->m_pItem);
            if (bSelected)
                m_selected.erase(found);
            break;
        }
    }

    std::vector<uint64_t> Walk(bool bIncludeCollapsed)
    {
        std::vector<uint64_t> names;
        // Null starts the walk before the first row, and null comes back after the last.
        for (KxReportCtrlItem* p = nullptr; (p = m_tree.GetNextItem(p, bIncludeCollapsed));)
            names.push_back(p->m_nData);
        return names;
    }
    std::vector<uint64_t> WalkBack()
    {
        std::vector<uint64_t> names;
        // Going back from null starts at the last row shown. The walk may end at the tree's root
        // item, which is no row and must not be listed.
        for (KxReportCtrlItem* p = nullptr; !m_tree.IsRootItem(p = m_tree.GetPrevItem(p, false)) && p;)
            names.push_back(p->m_nData);
        return names;
    }
    static std::vector<uint64_t> GetNames(const std::vector<Node*>& nodes)
    {
        std::vector<uint64_t> names;
        for (const Node* pNode : nodes)
            names.push_back(pNode->m_nName);
        return names;
    }

    std::mt19937 m_random;
    KxReportCtrlData m_tree;
    Node m_root;
    uint64_t m_nLastName = 0;
    std::vector<Node*> m_selected;
};

// Lists the texts of a tree, those of children in parentheses.
KxString Show(KxReportCtrlData& data, KxReportCtrlItem* pParent = nullptr)
{
    KxString text;
    // Follows the sibling links and doesn't ask what is expanded. A row b with the children 1 and
    // 2 comes out as "b(1 2)".
    for (KxReportCtrlItem* p = data.GetChild(pParent ? pParent : data.GetRootItem(), 0); p; p = p->m_pNext)
    {
        if (!text.IsEmpty())
            text += L" ";
        text += data.GetItemText(p, 0);
        if (p->GetChildCount() > 0)
            text += L"(" + Show(data, p) + L")";
    }
    return text;
}

KxReportCtrlItem* Add(KxReportCtrlData& data, KxReportCtrlItem* pParent, const wchar_t* pText,
                      intptr_t nPosition = KXRP_END)
{
    return data.AddItem(pParent, pText, -1, 0, nPosition);
}

}   // namespace

TEST(ReportData, KeepsTreeAndSelectionThroughRandomChanges)
{
    for (unsigned nSeed = 1; nSeed <= 3; nSeed++)
    {
        TreeAndModel both(nSeed);
        for (int nStep = 0; nStep < 1000; nStep++)
        {
            both.Step();
            both.Check();
            // Stops at the first difference, since each later step would start from two trees that
            // no longer match. Seed and step are enough to repeat it.
            ASSERT_FALSE(testing::Test::HasFatalFailure()) << "seed " << nSeed << ", step " << nStep;
        }
    }
}

// Every hook of this tree deletes something now and then, as handlers of programs do.
class TreeWithCarelessHandlers : public KxReportCtrlData
{
public:
    bool CanSelectItem(KxReportCtrlItem*, bool, uint32_t) override { return Strike(); }
    bool CanAutoExpand(KxReportCtrlItem*) override { return Strike(); }
    bool OnItemExpanding(KxReportCtrlItem*, bool) override { return Strike(); }
    bool CanExpandItem(KxReportCtrlItem*, bool) override { return Strike(); }
    bool OnItemExpanded(KxReportCtrlItem*, bool) override { return Strike(); }
    bool OnSelectionChanged() override { return Strike(); }
    bool OnFocusItemGone() override { return Strike(); }
    bool EnsureVisible(KxReportCtrlItem*, bool, int, bool) override { return Strike(); }
    void OnCheckChanged(KxReportCtrlItem*) override { Strike(); }

    KxReportCtrlItem* Pick()
    {
        KxReportCtrlItem* pItem = nullptr;
        // Takes between one step and one more than there are rows. With three rows the fourth step
        // runs off the end and gives null, so the actions are tried without a row as well; an
        // empty tree gives null at once.
        for (size_t n = m_random() % size_t(GetItemCount() + 1) + 1; n > 0; n--)
            pItem = GetNextItem(pItem);
        return pItem;
    }
    void Act()
    {
        const bool bAdd = m_random() % 2 == 0;
        switch (m_random() % 10)
        {
        case 0:
            SelectItem(Pick(), bAdd);
            break;
        case 1:
            SetAllSelected(bAdd ? KXRS_SELECT : KXRS_TOGGLE);
            break;
        case 2:
            SelectRange(Pick(), bAdd);
            break;
        case 3:
            SetAllExpanded(bAdd);
            break;
        case 4:
            ExpandItem(Pick(), -1, true);
            break;
        case 5:
            SetItemCheck(Pick(), 1);
            break;
        case 6:
            CheckAllItems(1);
            break;
        case 7:
            SetFocusItem(Pick(), bAdd, true);
            break;
        case 8:
            DeleteItem(Pick());
            break;
        default:
            ExpandChildren(Pick(), bAdd);
            break;
        }
        // Makes up for the rows that the actions and hooks delete, or the tree would soon be
        // empty. A null Pick adds at the top level.
        for (int n = 0; n < 3; n++)
            AddItem(Pick(), L"x", -1, 0, KXRP_END);
    }

    // A fixed seed gives the same actions in each run.
    std::mt19937 m_random{7};

private:
    // One call in eight deletes a random row, which may be the very one the tree is working on,
    // and one in eight answers no. The two draws are independent, so an operation may also go on
    // after a deletion.
    bool Strike()
    {
        if (m_random() % 8 == 0)
            DeleteItem(Pick());
        return m_random() % 8 != 0;
    }
};

TEST(ReportData, SurvivesHandlersThatDeleteRows)
{
    TreeWithCarelessHandlers tree;
    tree.SetChecksSelect(true);
    for (int n = 0; n < 3000; n++)
    {
        tree.Act();
        int nCount = 0;
        int nSelected = 0;
        // No model says what the tree should hold after such deletions, so its bookkeeping is
        // checked against itself: stored counts against a full walk, and each sibling index
        // against that of the row before.
        for (KxReportCtrlItem* p = tree.GetFirstItem(); p; p = tree.GetNextItem(p))
        {
            nCount++;
            nSelected += p->HasFlag(KXRI_SELECTED);
            ASSERT_EQ(tree.GetSiblingIndex(p), p->m_pPrev ? tree.GetSiblingIndex(p->m_pPrev) + 1 : 0);
        }
        ASSERT_EQ(nCount, tree.GetItemCount()) << "after action " << n;
        ASSERT_EQ(nSelected, tree.GetSelectedCount(false)) << "after action " << n;
    }
}

TEST(ReportData, DeletedSelectionGoesToANeighbour)
{
    KxReportCtrlData data;
    KxReportCtrlItem* aItems[] = {Add(data, nullptr, L"a"), Add(data, nullptr, L"b"), Add(data, nullptr, L"c")};
    data.SetAllSelected(KXRS_SELECT);
    // The selection moves to the next row, c, and from c, which has none after it, back to a. When
    // a goes too, nothing is left to select.
    data.DeleteItem(aItems[1]);
    EXPECT_TRUE(data.IsOnlySelectedItem(aItems[2]));
    data.DeleteItem(aItems[2]);
    EXPECT_TRUE(data.IsOnlySelectedItem(aItems[0]));
    data.SelectRange(aItems[0], false);
    data.DeleteItem(aItems[0]);
    EXPECT_EQ(data.GetSelectedCount(false), 0);
    EXPECT_EQ(data.GetItemCount(), 0);
    // One that nobody sees is none.
    KxReportCtrlItem* aMore[] = {Add(data, nullptr, L"a"), Add(data, nullptr, L"b"), Add(data, nullptr, L"c")};
    data.HideItem(aMore[1], true);
    data.SelectItem(aMore[0]);
    // The next row, b, is hidden, so the selection skips it and goes to c. Once c is deleted only
    // the hidden row remains, and nothing is selected.
    data.DeleteItem(aMore[0]);
    EXPECT_TRUE(data.IsOnlySelectedItem(aMore[2]));
    data.DeleteItem(aMore[2]);
    EXPECT_EQ(data.GetSelectedCount(false), 0);
    data.DeleteAllItems();
    // The anchor went with its row.
    KxReportCtrlItem* pNew = Add(data, nullptr, L"d");
    // If the range still started at a deleted row, this would reach for freed memory. Without an
    // anchor the range is the one row.
    data.SelectRange(pNew, false);
    EXPECT_TRUE(data.IsOnlySelectedItem(pNew));
}

// Rows inside closed or hidden ones, headings, and those that a filter hides are left out by ranges and by "all".
TEST(ReportData, RangesAndAllAreWhatIsShown)
{
    KxReportCtrlData data;
    data.SetAutoExpand(false);
    KxReportCtrlItem* pFolder = Add(data, nullptr, L"folder");
    KxReportCtrlItem* pInside = Add(data, pFolder, L"inside");
    KxReportCtrlItem* pFiltered = Add(data, nullptr, L"filtered");
    KxReportCtrlItem* pOpen = Add(data, nullptr, L"open");
    KxReportCtrlItem* pLast = Add(data, pOpen, L"last");
    data.HideItem(pFiltered, true);
    data.ExpandItem(pFiltered, 1, false);
    data.ExpandItem(pOpen, 1, false);
    const auto getSelected = [&data]
    {
        KxStringArray texts;
        for (KxReportCtrlItem* p = nullptr; (p = data.GetNextSelectedItem(p, true));)
            texts.Add(data.GetItemText(p, 0));
        return texts;
    };
    // From a row that is no longer shown: what holds it takes its place.
    data.SelectItem(pInside, false, KXRS_SELECT, false);
    data.SelectRange(pLast, false);
    EXPECT_THAT(getSelected(), ElementsAre(L"folder", L"open", L"last"));
    data.SelectItem(pInside, false, KXRS_SELECT, false);
    data.SetAllSelected(KXRS_SELECT);
    EXPECT_THAT(getSelected(), ElementsAre(L"folder", L"open", L"last"));
    // Folder and last remain selected, so inverting the three shown rows leaves only open.
    data.DeselectItem(pOpen);
    data.InvertSelection();
    EXPECT_THAT(getSelected(), ElementsAre(L"open"));
    data.SelectItem(pLast, true, KXRS_SELECT, false);
    // Hiding a row deselects it together with the selected row inside it. Folder is then the only
    // row shown, and so the nearest one to last.
    data.HideItem(pOpen, true);
    EXPECT_EQ(data.GetSelectedCount(false), 0);
    EXPECT_EQ(data.GetLastShownItem(), pFolder);
    EXPECT_EQ(data.GetNearestShownItem(pLast), pFolder);

    data.SetSingleSelection(true);
    data.HideItem(pOpen, false);
    data.SelectItem(pFolder, false, KXRS_SELECT, false);
    // With single selection a range shrinks to the row at its end.
    data.SelectRange(pLast, false);
    EXPECT_THAT(getSelected(), ElementsAre(L"last"));
}

TEST(ReportData, SelectionOpensWhatHoldsItAndClosesItAgain)
{
    KxReportCtrlData data;
    KxReportCtrlItem* pOuter = Add(data, nullptr, L"outer");
    KxReportCtrlItem* pInner = Add(data, pOuter, L"inner");
    KxReportCtrlItem* pLeaf = Add(data, pInner, L"leaf");
    KxReportCtrlItem* pOther = Add(data, nullptr, L"other");
    data.SelectItem(pLeaf);
    EXPECT_TRUE(data.IsExpanded(pInner, true));
    // The tree opened both parents itself to show the leaf, so it closes both when the selection
    // moves elsewhere.
    data.SelectItem(pOther);
    EXPECT_FALSE(data.IsExpanded(pInner, false));
    EXPECT_FALSE(data.IsExpanded(pOuter, false));
}

TEST(ReportData, ParentsShowWhatTheirChildrenHaveInCommon)
{
    KxReportCtrlData data;
    data.SetChecksApplyToChildren(true);
    KxReportCtrlItem* pParent = Add(data, nullptr, L"parent");
    KxReportCtrlItem* pFirst = Add(data, pParent, L"first");
    KxReportCtrlItem* pSecond = Add(data, pParent, L"second");
    data.SetItemCheck(pParent, 1);
    data.UpdateParentCheckStates();
    EXPECT_EQ(pParent->GetCheckBits(), 1);
    // The first child is still checked and the second is not, so the parent's bits become 2, for
    // children that differ. That value arrives with UpdateParentCheckStates and not with the check
    // itself.
    data.SetItemCheck(pSecond, 0);
    data.UpdateParentCheckStates();
    EXPECT_EQ(pParent->GetCheckBits(), 2);
    // Toggling a mixed parent checks both children, 1 + 1. The second toggle must clear them
    // although the parent states weren't updated in between.
    data.ToggleItemCheck(pParent);
    EXPECT_EQ(pFirst->GetCheckBits() + pSecond->GetCheckBits(), 2);
    data.ToggleItemCheck(pParent);   // before the next painting
    EXPECT_EQ(pFirst->GetCheckBits() + pSecond->GetCheckBits(), 0);
}

TEST(ReportData, TextsFollowTheStorage)
{
    for (const auto storage : {KxReportTextStorage::Columns, KxReportTextStorage::Single, KxReportTextStorage::Shared})
    {
        KxReportCtrlData data;
        Add(data, nullptr, L"gone");
        // Changing the storage empties the tree, so the row to be tested is added afterwards.
        data.SetTextStorage(storage);
        EXPECT_EQ(data.GetItemCount(), 0);
        KxReportCtrlItem* pItem = Add(data, nullptr, L"old");
        data.SetItemText(pItem, 7, L"seven");
        for (const wchar_t* pText :
             {L"new", L"\u00FC\u20AC", L"\U0001F3B5 song"})   // letters of one, two and four bytes
        {
            data.SetItemText(pItem, 0, pText);
            EXPECT_EQ(data.GetItemText(pItem, 0), pText);
        }
        // Only the storage by columns keeps a text for column 7; with the others it reads as empty
        // and must not overwrite column 0.
        EXPECT_EQ(data.GetItemText(pItem, 7), storage == KxReportTextStorage::Columns ? L"seven" : L"");
        // When the last text is cleared its memory must be given up too, which shows as a null
        // m_pText.
        data.SetItemText(pItem, 0, L"");
        data.SetItemText(pItem, 7, L"");
        EXPECT_EQ(pItem->m_pText, nullptr);
    }
}

// What needs the order and the matching of the tools library, which lies beside the test program.
class ReportTexts : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(KxTools::GetTools(true)); }
    void TearDown() override { KxLibraryLoader::GetInstance().UnloadAll(true); }

private:
    // Made before SetUp and destroyed after TearDown, so the temporary home is there for as long
    // as the library is loaded.
    const TemporaryHome m_home;
};

TEST_F(ReportTexts, SortsEveryLevelAndKeepsEqualTextsInPlace)
{
    KxReportCtrlData data;
    KxReportCtrlItem* pB = Add(data, nullptr, L"b");
    Add(data, pB, L"2");
    Add(data, pB, L"1");
    // "a" and "A" count as equal here, and m_nData holds the order of adding. After the sort the
    // numbers must still rise from 0 to 39, which only a stable sort ensures.
    for (int n = 0; n < 40; n++)
        data.AddItem(nullptr, n % 2 ? L"A" : L"a", -1, uint64_t(n), KXRP_END)->m_nIndex = n;
    data.Sort(nullptr, true, 0, 1, true);
    uint64_t nNext = 0;
    for (KxReportCtrlItem* p = data.GetFirstItem(); p != pB; p = p->m_pNext)
        EXPECT_EQ(p->m_nData, nNext++);
    // Shows that the loop met all 40 rows before b; without it an early b would pass unnoticed.
    EXPECT_EQ(nNext, 40u);
    EXPECT_EQ(Show(data, pB), L"1 2");
    // Turns the top level round, so b comes first, but leaves the children alone: they still read
    // "1 2".
    data.Sort(nullptr, false, 0, 1, false);
    EXPECT_EQ(data.GetFirstItem(), pB);
    EXPECT_EQ(Show(data, pB), L"1 2");
    EXPECT_EQ(data.GetSiblingIndex(data.GetLastTopLevelItem()), 40);

    // Texts are compared as text and not as numbers, so 15 lands between 1 and 2.
    Add(data, pB, L"15", KXRP_SORTED);
    Add(data, pB, L"0", KXRP_FIRST);
    EXPECT_EQ(Show(data, pB), L"0 1 15 2");
}

TEST_F(ReportTexts, TypingFindsTheNextRowAndComesBack)
{
    KxReportCtrlData data;
    KxReportCtrlItem* pFolder = Add(data, nullptr, L"folder");
    KxReportCtrlItem* pHidden = Add(data, pFolder, L"abc");
    KxReportCtrlItem* pFirst = Add(data, nullptr, L"abx");
    KxReportCtrlItem* pSecond = Add(data, nullptr, L"aby");
    // A single letter searches from the row after the start and wraps round, so a repeated key
    // steps through the matches. A longer text may match the start itself, so typing on stays on a
    // row that still fits.
    EXPECT_EQ(data.FindNextMatch(L"a", pFirst), pSecond);
    EXPECT_EQ(data.FindNextMatch(L"a", pSecond), pFirst);
    EXPECT_EQ(data.FindNextMatch(L"ab", pFirst), pFirst);
    KxReportCtrlItem* pFiltered = Add(data, nullptr, L"abz");
    data.HideItem(pFiltered, true);
    EXPECT_EQ(data.FindNextMatch(L"abz", pFirst), nullptr);
    data.SetSearchCollapsed(true);
    EXPECT_EQ(data.FindNextMatch(L"abc", pFirst), pHidden);
    // Searching collapsed rows reaches into the closed folder, but a hidden row stays out of
    // reach.
    EXPECT_EQ(data.FindNextMatch(L"abz", pFirst), nullptr);
    data.SetSearchCollapsed(false);
    // The walk never meets a start inside a collapsed row again.
    EXPECT_EQ(data.FindNextMatch(L"zz", pHidden), nullptr);
    EXPECT_EQ(data.FindNextMatch(L"aby", pHidden), pSecond);

    // This path has a doubled separator and other capitals, and is still found. With the default
    // arguments the capitals alone make the search fail.
    EXPECT_EQ(data.FindItemByPathText(L"folder\\\\ABC", L"\\", false, false), pHidden);
    EXPECT_EQ(data.FindItemByPathText(L"folder\\ABC", L"\\"), nullptr);
    EXPECT_EQ(data.GetItemPathText(pHidden), L"folder\\abc");
    // The existing child is "abc", so a name that differs only in its capitals counts as taken.
    EXPECT_EQ(data.MakeUniqueChildText(pFolder, L"ABC"), L"ABC (1)");
}

TEST_F(ReportTexts, ExpansionSurvivesARefill)
{
    KxReportCtrlData data;
    const auto fill = [&data]
    {
        data.DeleteAllItems();
        // The innermost Add runs first, which makes each name a top-level row with "inner" under
        // it and "leaf" under that.
        for (const wchar_t* pName : {L"one", L"two"})
            Add(data, Add(data, Add(data, nullptr, pName), L"inner"), L"leaf");
    };
    fill();
    data.ExpandItem(data.FindItemByPathText(L"two", L"\\"), 1, false);
    KxStringArray paths;
    data.GetExpandedPaths(paths);
    EXPECT_THAT(paths, ElementsAre(KxString(L"two")));
    // The refill frees each old row, so pointers to them are worthless. The paths are texts and
    // can find the new rows, and only "two" must be open afterwards.
    fill();
    data.RestoreExpandedPaths(paths, true, 0);
    KxStringArray restored;
    data.GetExpandedPaths(restored, true, true, true);
    EXPECT_EQ(restored, paths);
}
