#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"

#include <memory>

class KxStringArray;

// Reads JSON into a tree of texts and answers questions by path, as in "list\0\name": the names on the way with
// backslashes between them, in any case; an element of an array is named by its index. It takes every text and never
// fails: what is not there reads as empty. One thread at a time.
class CParseJSON
{
public:
    class CNode : public KxOwnedChildren<CNode>
    {
    public:
        CNode();
        virtual ~CNode();

        void RemoveChild(int nIndex);   // and what is known of its name

        // Null: there is none. Of several, the first one whose name is written without escapes. Names stay as they are
        // from the first question on.
        CNode* FindChild(const wchar_t* pName) const;
        const CNode* FindNode(const wchar_t* pPath) const;
        KxString GetChildValue(const wchar_t* pName) const;
        KxString GetValue(const wchar_t* pPath) const;
        bool HasValue(const wchar_t* pPath, const wchar_t* pValue) const;    // among the children, in any case
        bool GetValues(const wchar_t* pPath, KxStringArray& values) const;   // of all children; false without any

        KxString m_strName;
        KxString m_strValue;           // empty for an object, an array and null
        bool m_bEscapedName = false;   // the text writes the name with escapes
        bool m_bArray = false;         // the children are named by their index

    private:
        struct CIndex;

        CNode* FindOneByOne(const wchar_t* pName) const;

        mutable std::unique_ptr<CIndex> m_pIndex;   // of a large object, once it is asked for a name
    };

    CParseJSON() { Reset(); }
    void Reset();
    // The first object of the text; always true. Nodes live until the next call.
    bool Parse(const KxString& text);
    const CNode* FindNode(const wchar_t* pPath) const { return m_pRoot->FindNode(pPath); }
    KxString GetValue(const wchar_t* pPath) const;
    KxString GetDebugText() const { return Dump(*m_pRoot, KxString()); }
    static KxString Dump(const CNode& node, const KxString& indent);

private:
    class CReader;

    KxOwnedPtr<CNode> m_pRoot;
};
