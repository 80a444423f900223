#pragma once

class CUniversalEditCtrl;

// Hears of an editor that stands over a cell.
class IUniversalEditNotification
{
public:
    enum Code : int
    {
        NAVIGATION_KEY,   // true: the editing moves elsewhere and the key is used up
        EDITING_ENDED,    // GetEndReason tells how
        FOCUS_LEFT,
        VALUE_CHANGED,
        LIST_OPENED,
    };

    // The editor may be deleted in it.
    virtual bool OnEditNotification(CUniversalEditCtrl* pEditor, int nCode, int nKey) = 0;

protected:
    ~IUniversalEditNotification() = default;
};
