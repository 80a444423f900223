/*
 * Shows two trees, a large one in the skin's look and a small one with check boxes that pass their
 * state on to the rows below. Both get their window from AddTree() and their rows from AddRow(), a
 * parent before its children, as each child is added with a pointer to it.
 */
#include "Pages.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrl.h"

namespace
{
class TreesPage : public GalleryPage
{
public:
    TreesPage() : GalleryPage(L"Trees") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        KxReportCtrl* pTree = AddTree("Tree", layout);
        pTree->m_bTreeSkin = true;
        // The window exists by now, so the skin is applied anew for the flag to count.
        pTree->ApplySkin();
        // A hundred folders of a hundred rows each make 10,100 rows in all, folders included.
        for (int nFolder = 1; nFolder <= 100; nFolder++)
        {
            KxReportCtrlItem* pFolder = AddRow(pTree, nullptr, L"Folder %d", nFolder);
            for (int nRow = 1; nRow <= 100; nRow++)
                AddRow(pTree, pFolder, L"Row %d", nRow);
        }

        KxReportCtrl* pChecks = AddTree("Checks", layout);
        pChecks->SetCheckBoxes(true);
        pChecks->SetChecksApplyToChildren(true);
        pChecks->m_colors.m_bAlternateRows = true;
        for (int nGroup = 1; nGroup <= 3; nGroup++)
        {
            KxReportCtrlItem* pGroup = AddRow(pChecks, nullptr, L"Group %d", nGroup);
            // A group has as many choices as its number, and the odd ones are checked: Group 1 has
            // its only one checked, Group 2 one of two, Group 3 the first and the third.
            for (int nRow = 1; nRow <= nGroup; nRow++)
                AddRow(pChecks, pGroup, L"Choice %d", nRow)->SetCheckBits(nRow % 2);
            pChecks->ExpandItem(pGroup, 1, false);
        }
        pChecks->SetDataFlags(KXRD_CHECK);
    }

private:
    // Without a parent the row stands at the top level. The format needs exactly one %d.
    static KxReportCtrlItem* AddRow(KxReportCtrl* pCtrl, KxReportCtrlItem* pParent, const wchar_t* pFormat, int nNumber)
    {
        KxString text;
        text.Format(pFormat, nNumber);
        return pCtrl->AddItem(pParent, text, -1, 0, KXRP_END);
    }

    KxReportCtrl* AddTree(const char* pName, KxControlsWndFixedSizeLayout& layout)
    {
        KxReportCtrl* pCtrl = new KxReportCtrl;
        pCtrl->m_bBorder = pCtrl->m_bIndentLeaves = true;
        AddNew(pCtrl, layout.TakeFromTop(ScaleForDPI(180)));
        Watch(pName, pCtrl);
        return pCtrl;
    }
};
}   // namespace

std::unique_ptr<GalleryPage> CreateTreesPage()
{
    return std::make_unique<TreesPage>();
}
