#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"

class KxEditCtrlData;

// One tag of mark-up. Values stay as they were written, with their entities.
class KxEditCtrlTag
{
public:
    struct Attribute
    {
        KxString m_name;
        KxString m_value;
    };

    KxEditCtrlTag() = default;
    explicit KxEditCtrlTag(const KxString& name) : m_name(name) {}

    // From "<" to behind ">", or to the end; false, and nothing moved, when there is no "<".
    bool Parse(const KxString& text, int& nPosition);
    void AddAttribute(const KxString& name, const KxString& value);
    KxString GetAttribute(const KxString& name) const;   // the last one of that name, whatever its case
    KxString GetOpenText() const;
    KxString GetCloseText() const;
    KxString Wrap(const KxString& text) const;

    KxString m_name;
    KxOwnedPtrArray<Attribute> m_attributes;
    int m_nPosition = -1;   // of its "<" in what it was read from
};

// The tags in force while mark-up is read from its start.
class KxEditCtrlTagStack
{
public:
    explicit KxEditCtrlTagStack(KxEditCtrlData* pOwner) : m_pOwner(pOwner) {}

    int FindOpenTag(const KxString& name) const;   // the innermost one, -1: none
    bool CloseTag(const KxString& name, bool bKeep);

    KxEditCtrlData* m_pOwner;
    KxOwnedPtrArray<KxEditCtrlTag> m_open;     // outermost first
    KxOwnedPtrArray<KxEditCtrlTag> m_closed;   // in the order in which they were closed
};

// What the mark-up reader found at one position.
struct KxEditCtrlSymbol
{
    enum Kind : int
    {
        CHARACTER,   // or nothing
        OPENING_TAG,
        CLOSING_TAG,
        STRAY_CLOSING_TAG,
    };

    int m_nKind = CHARACTER;
    KxEditCtrlTag* m_pTag = nullptr;   // the stack's
    KxString m_name;                   // of the tag
};
