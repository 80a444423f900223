#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

#include "KxCoreLib/UI/controls/KxOpenLink.h"

#include <algorithm>

namespace
{
struct CEntity
{
    const wchar_t* m_pText;
    int m_nLength;
    wchar_t m_character;
};
constexpr CEntity ENTITIES[] = {{L"&quot;", 6, '"'}, {L"&amp;", 5, '&'}, {L"&lt;", 4, '<'}, {L"&gt;", 4, '>'}};
}   // namespace

// The pattern is lower case.
static bool HasAt(const wchar_t* pText, const wchar_t* pPattern)
{
    for (; *pPattern; pText++, pPattern++)
        if ((*pText >= 'A' && *pText <= 'Z' ? *pText + 32 : *pText) != *pPattern)
            return false;
    return true;
}

static int FindTagEnd(const KxString& markup, int nPosition)
{
    const int nEnd = markup.FindChar('>', nPosition);
    return nEnd < 0 ? markup.GetLength() : nEnd + 1;
}

static void ReadClosingTag(KxEditCtrlTagStack& tags, const KxString& markup, int& nPosition, KxEditCtrlSymbol& symbol)
{
    const int nName = nPosition + 2;
    const int nEnd = markup.FindChar('>', nName);
    symbol.m_name = nEnd < 0 ? markup.MidToEnd(nName) : markup.Mid(nName, nEnd - nName);
    nPosition = FindTagEnd(markup, nName);
    const bool bMatched = tags.CloseTag(symbol.m_name, true);
    symbol.m_nKind = bMatched ? KxEditCtrlSymbol::CLOSING_TAG : KxEditCtrlSymbol::STRAY_CLOSING_TAG;
    if (bMatched)
        symbol.m_pTag = tags.m_closed[tags.m_closed.GetCount() - 1];
}

static void ReadOpeningTag(KxEditCtrlTagStack& tags, const KxString& markup, int& nPosition, KxEditCtrlSymbol& symbol)
{
    auto* pTag = new KxEditCtrlTag;
    pTag->Parse(markup, nPosition);
    tags.m_open.Add(pTag);
    symbol.m_nKind = KxEditCtrlSymbol::OPENING_TAG;
    symbol.m_pTag = pTag;
    symbol.m_name = pTag->m_name;
}

static void ReadCharacter(const wchar_t* pText, int& nPosition, wchar_t& character)
{
    const wchar_t* pHere = pText + nPosition;
    for (const CEntity& entity : ENTITIES)
        if (*pHere == '&' && HasAt(pHere, entity.m_pText))
        {
            character = entity.m_character;
            nPosition += entity.m_nLength;
            return;
        }
    character = *pHere == '\r' || *pHere == '\n' ? 0 : *pHere;
    nPosition++;
}

void KxEditCtrlData::ReadSymbol(KxEditCtrlTagStack& tags, const KxString& markup, int& nPosition, wchar_t& character,
                                KxEditCtrlSymbol& symbol)
{
    symbol = {};
    character = 0;
    const wchar_t* pText = markup;
    if (nPosition >= markup.GetLength())
        return;
    if (!m_bMarkup)
        character = pText[nPosition++];
    else if (pText[nPosition] != '<')
        ReadCharacter(pText, nPosition, character);
    else if (pText[nPosition + 1] == '/')
        ReadClosingTag(tags, markup, nPosition, symbol);
    else if (HasAt(pText + nPosition, L"<br"))
    {
        character = '\n';
        nPosition = FindTagEnd(markup, nPosition);
    }
    else
        ReadOpeningTag(tags, markup, nPosition, symbol);
}

void KxEditCtrlData::ReadTagsUpTo(KxEditCtrlTagStack& tags, const KxString& markup, int nIndex)
{
    wchar_t character;
    KxEditCtrlSymbol symbol;
    for (int nPosition = 0; nPosition <= nIndex && nPosition < markup.GetLength();)
        ReadSymbol(tags, markup, nPosition, character, symbol);
}

int KxEditCtrlData::ReadTagsBeforeSelection(KxEditCtrlTagStack& tags)
{
    const KxString markup = GetText(false, STORED);
    int nStart = std::max(m_selection.GetStart().m_nOffset, 0);
    if (nStart > 0)
        ReadTagsUpTo(tags, markup, nStart - 1);
    const int nEnd = m_selection.HasSelection() ? m_selection.GetEnd().m_nOffset : nStart;
    KxEditCtrlSymbol symbol;
    wchar_t character;
    for (int n = nStart; n < nEnd; nStart = n)
    {
        ReadSymbol(tags, markup, n, character, symbol);
        if (character)
            break;
    }
    return nStart;
}

KxString KxEditCtrlData::GetVisibleText(KxEditCtrlTagStack& tags, const KxString& markup,
                                        KxMap<int, int, int, int, true>* pIndexes)
{
    KxString text;
    wchar_t character;
    KxEditCtrlSymbol symbol;
    for (int nPosition = 0; nPosition < markup.GetLength();)
    {
        const int nStart = nPosition;
        ReadSymbol(tags, markup, nPosition, character, symbol);
        if (!character)
            continue;
        if (pIndexes)
            pIndexes->SetAt(nStart, text.GetLength());
        text.AppendChar(character);
    }
    if (pIndexes)
        pIndexes->SetAt(markup.GetLength(), text.GetLength());
    return text;
}

KxString KxEditCtrlData::ExtractMarkup(KxEditCtrlTagStack& tags, const KxString& markup, int nStart, int nEnd)
{
    KxString slice;
    bool bStarted = false;
    wchar_t character;
    KxEditCtrlSymbol symbol;
    for (int nPosition = 0; nPosition < markup.GetLength();)
    {
        const int nSymbol = nPosition;
        ReadSymbol(tags, markup, nPosition, character, symbol);
        if (nPosition <= nStart)
            continue;
        if (!bStarted)
            for (const KxEditCtrlTag* pTag : tags.m_open)
                slice += pTag->GetOpenText();
        bStarted = true;
        slice += markup.Mid(nSymbol, nPosition - nSymbol);
        if (nPosition < nEnd)
            continue;
        for (int n = tags.m_open.GetCount() - 1; n >= 0; n--)
            slice += tags.m_open[n]->GetCloseText();
        break;
    }
    return slice;
}

static void MoveOutOfGap(int& nOffset, int nStart, int nEnd)
{
    if (nOffset >= nEnd)
        nOffset -= nEnd - nStart;
    else if (nOffset > nStart)
        nOffset = nStart;
}

bool KxEditCtrlData::RemoveEmptyElements(KxString& markup)
{
    bool bRemoved = false;
    int nLastOpened = -1;
    wchar_t character;
    KxEditCtrlSymbol symbol;
    KxEditCtrlTagStack tags(this);
    for (int nPosition = 0; nPosition < markup.GetLength();)
    {
        const int nStart = nPosition;
        ReadSymbol(tags, markup, nPosition, character, symbol);
        if (symbol.m_nKind == KxEditCtrlSymbol::OPENING_TAG)
            nLastOpened = nStart;
        else if (symbol.m_nKind == KxEditCtrlSymbol::CLOSING_TAG && symbol.m_pTag->m_nPosition == nLastOpened)
        {
            markup = markup.Left(nLastOpened) + markup.MidToEnd(nPosition);
            MoveOutOfGap(m_selection.m_caret.m_nOffset, nLastOpened, nPosition);
            MoveOutOfGap(m_selection.m_anchor.m_nOffset, nLastOpened, nPosition);
            nPosition = nLastOpened;
            nLastOpened = -1;
            bRemoved = true;
        }
        else if (character || symbol.m_nKind != KxEditCtrlSymbol::CHARACTER)   // which lies in between
            nLastOpened = -1;
    }
    return bRemoved;
}

void KxEditCtrlData::SetMarkupText(const KxString& text)
{
    m_bMarkup = true;
    m_bFormatMenu = false;
    SetText(text, NORMAL, true);
}

bool KxEditCtrlData::OnLinkClick(KxPoint /*point*/, int /*nReserved*/, KxEditCtrlTagStack& tags)
{
    const int nLink = tags.FindOpenTag(L"a");
    return nLink >= 0 && OpenLink(tags.m_open[nLink]->GetAttribute(L"href"));
}
