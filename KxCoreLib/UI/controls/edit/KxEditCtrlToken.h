#pragma once

#include "KxCoreLib/text/KxMap.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"

class KxEditCtrlData;
class KxEditCtrlLayout;

// One element of an edit control's content. The content owns it.
class KxEditCtrlToken
{
public:
    explicit KxEditCtrlToken(KxEditCtrlData* pOwner) : m_pOwner(pOwner) {}
    virtual ~KxEditCtrlToken() = default;
    KxEditCtrlToken(const KxEditCtrlToken&) = delete;
    KxEditCtrlToken& operator=(const KxEditCtrlToken&) = delete;

    virtual const char* GetClassName() { return "KxEditCtrlToken"; }
    virtual bool IsKindOf(const char* pClassName);
    virtual bool SetText(const KxString& text) = 0;
    virtual KxString GetText() = 0;
    virtual bool IsEmpty() { return GetText().IsEmpty(); }
    virtual int GetLength() { return GetText().GetLength(); }
    virtual bool BuildPieces(KxEditCtrlLayout& layout) = 0;   // appends what is drawn of the token
    virtual bool IsSpecial() { return false; }
    virtual bool IsAtomic() { return false; }   // the caret does not go inside
    virtual KxEditCtrlToken* Clone() = 0;

    // What the spell checker said, by the index at which a word starts: true for a rejected one.
    KxMap<int, int, bool, bool, true> m_spelling;

protected:
    KxEditCtrlData* m_pOwner;
};
