#pragma once

#include "KxCoreLib/UI/controls/KxButton.h"

class CLayoutHelper;

// A row of push buttons that an owner window creates, places and removes as one. The windows are the owner's.
class KxButtonArray
{
public:
    explicit KxButtonArray(KxCallbackWnd* pOwner);
    virtual ~KxButtonArray();
    KxButtonArray(const KxButtonArray&) = delete;
    KxButtonArray& operator=(const KxButtonArray&) = delete;

    KxTypedWndPtr<KxButton> Add(const KxString& text, const KxString& tooltip);
    // The handler is the owner's, for clicks.
    KxTypedWndPtr<KxButton> Add(const KxString& text, const KxCallbackHandler& handler, const KxString& tooltip);
    void RemoveAll();
    KxSize GetPreferredSize();
    int PlaceLeft(CLayoutHelper* pLayout);
    int PlaceRight(CLayoutHelper* pLayout);

    int m_nSpacing = -1;   // -1: the owner's standard spacing

private:
    KxCallbackWnd* m_pOwner;
    KxTypedWndPtrArray<KxButton> m_buttons;
};
