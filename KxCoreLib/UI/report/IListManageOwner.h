#pragma once

#include "KxCoreLib/UI/popups/ITooltipGetInfo.h"
#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

class KxListManageWnd;

// Whose entries a KxListManageWnd shows, and who carries out what the user wants done to them. Anchors are rectangles
// on the screen beside which a dialog may open. What changes something answers whether it did.
class IListManageOwner
{
public:
    virtual int GetCount(KxListManageWnd* /*pWnd*/) { return 0; }
    virtual KxString GetItemText(KxListManageWnd* /*pWnd*/, int /*nIndex*/) { return {}; }
    virtual void GetItemIcons(KxListManageWnd* /*pWnd*/, int /*nIndex*/, KxNumberArray<int>& /*icons*/) {}
    virtual void OnItemIconClick(int /*nRow*/, int /*nIcon*/) {}
    virtual int GetItemLevel(KxListManageWnd* /*pWnd*/, int /*nIndex*/) { return 0; }
    virtual int GetItemCheck(KxListManageWnd* /*pWnd*/, int /*nIndex*/) { return 0; }
    virtual void OnItemCheckChanged(KxListManageWnd* /*pWnd*/, int /*nIndex*/, int /*nState*/) {}
    virtual bool AddItem(KxListManageWnd* /*pWnd*/, int /*nInsertAt*/, const KxRect& /*anchor*/, int& /*nNewIndex*/)
    {
        return false;
    }
    virtual bool EditItem(KxListManageWnd* /*pWnd*/, int /*nIndex*/, const KxRect& /*anchor*/) { return false; }
    virtual bool RemoveItem(KxListManageWnd* /*pWnd*/, int /*nIndex*/, const KxRect& /*anchor*/) { return false; }
    virtual bool MoveItem(KxListManageWnd* /*pWnd*/, int /*nFrom*/, int /*nTo*/) { return false; }
    virtual bool NestItem(KxListManageWnd* /*pWnd*/, bool /*bQueryOnly*/, int /*nIndex*/, int /*nTarget*/,
                          int& /*nNewIndex*/)
    {
        return false;
    }
    virtual bool ExecuteCommand(KxListManageWnd* /*pWnd*/, int /*nSelection*/, const KxString& /*command*/,
                                const KxRect& /*anchor*/)
    {
        return false;
    }
    // 0 no, 1 yes, -1 as usual.
    virtual int IsCommandEnabled(KxListManageWnd* /*pWnd*/, int /*nSelection*/, const KxString& /*command*/)
    {
        return -1;
    }
    virtual void OnSelectionChanged(KxListManageWnd* /*pWnd*/, int /*nSelection*/) {}
    virtual bool OnItemsMoved(KxListManageWnd* /*pWnd*/) { return true; }
    virtual bool GetItemTooltip(KxListManageWnd* /*pWnd*/, int /*nRow*/, KxString& /*text*/,
                                const KxTooltipItem& /*key*/)
    {
        return false;
    }

protected:
    ~IListManageOwner() = default;
};
