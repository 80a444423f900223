#pragma once

#include "KxCoreLib/UI/controls/edit/KxEditCtrlToken.h"

// A run of text: as it stands, or with mark-up when its control is in that mode.
class KxEditCtrlTextToken : public KxEditCtrlToken
{
public:
    KxEditCtrlTextToken(KxEditCtrlData* pOwner, const KxString& text) : KxEditCtrlToken(pOwner), m_text(text) {}

    const char* GetClassName() override { return "KxEditCtrlTextToken"; }
    bool IsKindOf(const char* pClassName) override;
    bool SetText(const KxString& text) override;
    KxString GetText() override { return m_text; }
    bool IsEmpty() override { return m_text.IsEmpty(); }
    int GetLength() override { return m_text.GetLength(); }
    bool BuildPieces(KxEditCtrlLayout& layout) override;
    KxEditCtrlToken* Clone() override { return new KxEditCtrlTextToken(m_pOwner, m_text); }

private:
    KxString m_text;
};
