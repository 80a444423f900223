#pragma once

#include "KxCoreLib/UI/controls/KxRadio.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/text/KxStringArray.h"

class CLayoutHelper;

// A group of radio buttons, each with a value and perhaps a description below. The windows are the owner's.
class KxRadioArray
{
public:
    explicit KxRadioArray(KxCompositeWnd* pOwner);
    virtual ~KxRadioArray();
    KxRadioArray(const KxRadioArray&) = delete;
    KxRadioArray& operator=(const KxRadioArray&) = delete;

    KxTypedWndPtr<KxRadio> Add(const KxString& text, const KxString& value, const KxString& description);
    void Clear();   // the windows stay
    int GetCount() const { return m_radios.GetCount(); }

    int GetCurSel() const;   // -1: none
    KxString GetCurSelValue() const;
    int FindValue(const KxString& value) const;
    KxTypedWndPtr<KxRadio> GetRadio(int nIndex) const;
    KxTypedWndPtr<KxRadio> GetRadioByValue(const KxString& value) const;
    KxTypedWndPtr<KxStatic> GetDescription(int nIndex) const;

    bool SetCurSel(int nIndex, bool bNotify);
    void SelectFirst();
    void SelectLast();
    bool SelectByText(const KxString& text);
    void SelectByValue(const KxString& value, bool bNotify);

    void UncheckOthers(const KxRadio* pChecked);
    void MoveSelection(bool bDown);   // round in a circle, with the focus

    int GetMaxWidth() const;
    void PlaceRow(int nIndex, CLayoutHelper* pLayout);
    void PlaceLast(CLayoutHelper* pLayout);
    void PlaceAll(CLayoutHelper* pLayout);
    void EnableAll(bool bEnable);
    void UpdateDescriptions();
    // Radio buttons added later are not covered.
    void SetHandler(KxCallbackWnd* pOwner, const KxCallbackHandler& handler);

    bool m_bSeparator = false;   // for the radio buttons added from now on

private:
    KxCompositeWnd* m_pOwner;
    KxTypedWndPtrArray<KxRadio> m_radios;          // empty where the owner deleted one
    KxTypedWndPtrArray<KxStatic> m_descriptions;   // the same, and where there is none
    KxStringArray m_values;
};
