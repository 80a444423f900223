#pragma once

#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/KxWnd.h"

class KxComboBox;

// Keeps the choices and the selection of a combo box and shows its drop-down. This one has none.
class KxComboBoxController
{
public:
    explicit KxComboBoxController(KxComboBox* pOwner) : m_pOwner(pOwner) {}
    virtual ~KxComboBoxController() = default;
    KxComboBoxController(const KxComboBoxController&) = delete;
    KxComboBoxController& operator=(const KxComboBoxController&) = delete;

    virtual void GetSelectedTexts(KxStringArray& texts) { texts.RemoveAll(); }
    virtual void GetAllTexts(KxStringArray& texts) { texts.RemoveAll(); }
    virtual void GetAllValues(KxStringArray& values) { values.RemoveAll(); }
    // What is null stays as it is.
    virtual bool SetSelection(const KxStringArray* /*pSelected*/, const KxStringArray* /*pTexts*/,
                              const KxStringArray* /*pValues*/)
    {
        return false;
    }
    virtual bool AddChoice(const KxString& /*text*/, const KxString& /*value*/) { return false; }
    // Runs until the drop-down is closed, and answers whether that was a choice. The key, -1 for none, is pressed in
    // it. The owner may be gone afterwards.
    virtual bool ShowDropDown(int /*nKey*/, const KxRect& /*anchor*/, bool& /*bOwnerGone*/, bool /*bFlag*/)
    {
        return false;
    }
    virtual bool CloseDropDown() { return false; }
    virtual KxSize GetComboBoxSize(const KxSizeQuery& /*query*/) { return {-1, -1}; }
    virtual bool UsesAlternateFormat() { return false; }
    virtual bool OnMouseWheel(int /*nDelta*/) { return false; }
    virtual bool IsFocusInDropDown() { return false; }

protected:
    KxComboBox* m_pOwner;
};
