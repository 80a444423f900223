#include "KxCoreLib/formats/CHTMLTree.h"

#include <algorithm>
#include <climits>
#include <cwchar>
#include <iterator>
#include <vector>

namespace
{

// The names stand for every tag that begins with them.
struct BlockName
{
    const wchar_t* pName;
    uint32_t nType;
    bool bElement;   // its content becomes items of its own
};
constexpr BlockName BLOCK_NAMES[] = {{L"div", CHTMLTree::DIV, true},        {L"object", CHTMLTree::OBJECT, false},
                                     {L"script", CHTMLTree::SCRIPT, false}, {L"style", CHTMLTree::STYLE, false},
                                     {L"form", CHTMLTree::FORM, true},      {L"tr", CHTMLTree::TABLE_ROW, true},
                                     {L"td", CHTMLTree::TABLE_CELL, true}};

// The name that the text begins with, in any case.
const BlockName* FindBlockName(const wchar_t* pText)
{
    for (const BlockName& name : BLOCK_NAMES)
    {
        int n = 0;
        while (name.pName[n] && KxStringGlobals::ToLower(pText[n]) == name.pName[n])
            n++;
        if (!name.pName[n])
            return &name;
    }
    return nullptr;
}

int GetEndTagLength(const BlockName& name)
{
    return int(wcslen(name.pName)) + 3;
}

}   // namespace

// Finds where every block ends before it builds the first item, so that a page takes linear time however its tags are
// nested or left open.
class CHTMLTree::CParser
{
public:
    explicit CParser(const KxString& text) : m_text(text) { FindBlocks(); }

    // Makes items of a part of the text. Those of deep elements stay text.
    void ParseBlock(int nStart, int nEnd, CItem& parent, int nDepth);

private:
    static constexpr int DEEPEST_LEVEL = 500;

    struct CBlock
    {
        int nStart;
        int nEnd;                 // INT_MAX: it has none
        const BlockName* pName;   // null: a comment
    };

    void FindBlocks();
    void AddComment(int nStart);
    const CBlock* FindNextBlock(int nStart, int nEnd);
    void AddElement(const CBlock& block, CItem& parent, int nDepth);
    void AddText(CItem& parent, int nStart, int nEnd) const;
    CItem* AddItem(CItem& parent, uint32_t nType, int nStart, int nEnd, uint32_t nFlags) const;

    const KxString& m_text;
    std::vector<CBlock> m_blocks;   // in the order of the text
    size_t m_nNext = 0;             // the first of them that has not been passed
    int m_nCommentEnd = 0;          // of the last comment
};

void CHTMLTree::CParser::FindBlocks()
{
    std::vector<size_t> aOpen[std::size(BLOCK_NAMES)];   // the blocks that wait for their end tag
    for (int n = m_text.FindChar('<'); n >= 0; n = m_text.FindChar('<', n + 1))
    {
        const wchar_t* const pTag = m_text.GetText() + n + 1;
        if (pTag[0] == '!' && pTag[1] == '-' && pTag[2] == '-')
            AddComment(n);
        const bool bEndTag = *pTag == '/';
        const BlockName* pName = FindBlockName(pTag + bEndTag);
        if (!pName)
            continue;
        std::vector<size_t>& open = aOpen[pName - BLOCK_NAMES];
        if (!bEndTag)
        {
            open.push_back(m_blocks.size());
            m_blocks.push_back({n, INT_MAX, pName});
        }
        else if (!open.empty() && pTag[1 + wcslen(pName->pName)] == '>')
        {
            m_blocks[open.back()].nEnd = n + GetEndTagLength(*pName);
            open.pop_back();
        }
    }
}

void CHTMLTree::CParser::AddComment(int nStart)
{
    constexpr int SHORTEST_COMMENT = 7;
    if (m_nCommentEnd < nStart + SHORTEST_COMMENT)
    {
        const int nMark = m_text.Find(L"-->", nStart + 4);
        m_nCommentEnd = nMark < 0 ? INT_MAX : nMark + 3;
    }
    m_blocks.push_back({nStart, m_nCommentEnd, nullptr});
}

// A block that begins and ends in this part of the text.
const CHTMLTree::CParser::CBlock* CHTMLTree::CParser::FindNextBlock(int nStart, int nEnd)
{
    while (m_nNext < m_blocks.size() && m_blocks[m_nNext].nStart < nEnd)
    {
        const CBlock& block = m_blocks[m_nNext++];
        if (block.nStart >= nStart && block.nEnd <= nEnd)
            return &block;
    }
    return nullptr;
}

void CHTMLTree::CParser::ParseBlock(int nStart, int nEnd, CItem& parent, int nDepth)
{
    while (const CBlock* pBlock = nDepth < DEEPEST_LEVEL ? FindNextBlock(nStart, nEnd) : nullptr)
    {
        AddText(parent, nStart, pBlock->nStart);
        nStart = pBlock->nEnd;
        if (pBlock->pName && pBlock->pName->bElement)
            AddElement(*pBlock, parent, nDepth);
        else
            AddItem(parent, pBlock->pName ? pBlock->pName->nType : uint32_t(COMMENT), pBlock->nStart, pBlock->nEnd, 0);
    }
    AddText(parent, nStart, nEnd);
}

void CHTMLTree::CParser::AddElement(const CBlock& block, CItem& parent, int nDepth)
{
    const int nContent = m_text.FindChar('>', block.nStart) + 1;
    // A start tag without a '>' of its own takes that of the end tag.
    const int nEndTag = std::max(nContent, block.nEnd - GetEndTagLength(*block.pName));
    CItem* pElement = AddItem(parent, block.pName->nType, block.nStart, nContent, START_ITEM);
    ParseBlock(nContent, nEndTag, *pElement, nDepth + 1);
    AddItem(parent, block.pName->nType, nEndTag, block.nEnd, END_ITEM);
}

void CHTMLTree::CParser::AddText(CItem& parent, int nStart, int nEnd) const
{
    if (nStart < nEnd)
        AddItem(parent, TEXT, nStart, nEnd, 0);
}

CHTMLTree::CItem* CHTMLTree::CParser::AddItem(CItem& parent, uint32_t nType, int nStart, int nEnd,
                                              uint32_t nFlags) const
{
    CItem* pItem = new CItem(nType, nFlags);
    pItem->m_text.SetChars(m_text.GetText() + nStart, nEnd - nStart);
    AddChild(parent, pItem);
    return pItem;
}

bool CHTMLTree::Parse(const KxString& text)
{
    const KxString page = text;   // it may be the text of an item
    Clear();
    CParser(page).ParseBlock(0, page.GetLength(), m_root, 0);
    return true;
}
