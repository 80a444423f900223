#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <cstdint>

// A page of HTML as a tree of its blocks. Only the elements that ItemType names are told apart, all else is text; every
// character is in exactly one item, so the items in their order give the page back, or the page without what was
// hidden. An element is two items: its start tag, which holds the content as children, and behind it its end tag. One
// thread at a time.
class CHTMLTree
{
public:
    enum ItemType : uint32_t
    {
        ROOT = 0,
        TEXT = 1,
        DIV = 2,
        OBJECT = 3,   // this, SCRIPT, STYLE and COMMENT are one item each, with all that is in them
        SCRIPT = 4,
        STYLE = 5,
        FORM = 6,
        COMMENT = 7,
        TABLE_ROW = 8,
        TABLE_CELL = 9,
    };
    enum ItemFlags : uint32_t
    {
        START_ITEM = 1,
        END_ITEM = 2,
        HIDDEN = 4,
    };

    class CItem : public KxOwnedChildren<CItem>
    {
    public:
        CItem() = default;
        CItem(uint32_t nType, uint32_t nFlags) : m_nType(nType), m_nFlags(nFlags) {}
        virtual ~CItem() = default;
        KxString GetText(bool bSelf, bool bChildren, bool bNext) const;   // whether hidden or not

        CItem* m_pParent = nullptr;
        CItem* m_pPrevious = nullptr;
        CItem* m_pNext = nullptr;
        uint32_t m_nType = ROOT;
        KxString m_text;
        uint32_t m_nFlags = 0;

    private:
        void AppendText(KxString& text) const;
    };

    CHTMLTree() = default;
    virtual ~CHTMLTree() = default;
    void Clear();
    bool Parse(const KxString& text);   // always true
    CItem* GetRoot() { return &m_root; }
    CItem* GetNextItem(CItem* pItem);   // in the order of the page; null: the root

    void SetVisible(CItem* pItem, bool bVisible, bool bRecursive);
    bool HasVisibleText(const CItem* pItem, bool bRecursive) const;
    void HideEmptyDivs();
    KxString GetText() const;   // of everything visible
    void CollectTexts(KxStringArray& texts, const CItem* pItem) const;

    void GetIdsAndClasses(const CItem* pItem, uint32_t nType, KxStringArray& names, bool bAncestors) const;
    // The elements with this id or class, or a part of it; an empty name finds all of the type.
    bool FindElements(uint32_t nType, const KxString& name, KxPointerArray<CItem>& items, bool bPartial);
    KxString GetDivContent(const KxString& name);   // of the first one with this id or class

private:
    class CParser;

    static void AddChild(CItem& parent, CItem* pChild);

    CItem m_root;
};
