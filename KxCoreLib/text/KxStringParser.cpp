#include "KxCoreLib/text/KxStringParser.h"

#include "KxCoreLib/text/KxDigits.h"

#include <algorithm>

bool KxStringParser::CPositions::HasInRange(int nBase, int nMin, int nMax) const
{
    const int* pFound = std::lower_bound(begin(), end(), nBase + nMin);
    return pFound != end() && *pFound <= nBase + nMax;
}

void KxStringParser::CPositions::ReduceToOne(bool bKeepFirst)
{
    if (!bKeepFirst)
        RemoveAt(0, GetCount() - 1);
    SetSize(1);
}

template <class Keep>
bool KxStringParser::CPositions::Filter(Keep MustStay)
{
    int nKept = 0;
    for (int n = 0; n < GetCount(); n++)
        if (MustStay(n))
            (*this)[nKept++] = (*this)[n];
    const bool bChanged = nKept < GetCount();
    SetSize(nKept);
    return bChanged;
}

bool KxStringParser::CNode::ResolveUnique(const KxString& /*text*/, int /*nNextStart*/, int& nEnd)
{
    if (m_positions.GetCount() != 1)
        return false;
    nEnd = m_positions[0];
    return true;
}

// The start or the end of the text.
class KxStringParser::CPositionNode final : public CNode
{
public:
    explicit CPositionNode(bool bStart) : m_bStart(bStart) {}

    void FindCandidates(const KxString& text) override { m_positions.Add(m_bStart ? 0 : text.GetLength()); }
    int GetCandidate(const KxString& /*text*/, int nIndex, int& nMinLength, int& nMaxLength) const override
    {
        nMinLength = nMaxLength = 0;
        return m_positions[nIndex];
    }
    bool IsCandidateEndAt(const KxString& /*text*/, int nPosition) const override { return m_bStart && nPosition == 0; }

private:
    bool m_bStart;
};

class KxStringParser::CTextNode final : public CNode
{
public:
    CTextNode(const KxString& literal, bool bCaseSensitive) : m_literal(literal), m_bCaseSensitive(bCaseSensitive) {}

    void FindCandidates(const KxString& text) override
    {
        for (int n = Find(text, 0); n >= 0; n = Find(text, n + 1))
            m_positions.Add(n);
    }
    int GetCandidate(const KxString& /*text*/, int nIndex, int& nMinLength, int& nMaxLength) const override
    {
        nMinLength = nMaxLength = m_literal.GetLength();
        return m_positions[nIndex];
    }
    bool IsCandidateEndAt(const KxString& /*text*/, int nPosition) const override
    {
        return m_positions.HasInRange(nPosition - m_literal.GetLength(), 0, 0);
    }
    bool ResolveUnique(const KxString& text, int nNextStart, int& nEnd) override
    {
        if (!CNode::ResolveUnique(text, nNextStart, nEnd))
            return false;
        nEnd += m_literal.GetLength();
        return true;
    }

private:
    int Find(const KxString& text, int nStart) const
    {
        return m_bCaseSensitive ? text.Find(m_literal, nStart) : text.FindNoCase(m_literal, nStart);
    }

    KxString m_literal;
    bool m_bCaseSensitive;
};

class KxStringParser::CVariableNode : public CNode
{
public:
    // What stands between '%' and the type.
    struct CModifiers
    {
        bool m_bAtLeastOne = true;
        bool m_bExactlyOne = false;
        KxString m_set;
        bool m_bNegatedSet = false;
    };

    CVariableNode(const CModifiers& modifiers, wchar_t chConversion)
        : m_modifiers(modifiers), m_chConversion(chConversion)
    {
    }

    void FindCandidates(const KxString& text) override
    {
        m_runs.SetSize(text.GetLength() + 1);
        for (int n = text.GetLength() - 1; n >= 0; n--)
            m_runs[n] = IsAllowed(text[n]) ? m_runs[n + 1] + 1 : 0;
        for (int n = 0; n <= text.GetLength(); n++)
        {
            int nMinLength;
            int nMaxLength;
            MeasureValue(text, n, nMinLength, nMaxLength);
            if (nMaxLength >= nMinLength)
                m_positions.Add(n);
        }
    }
    int GetCandidate(const KxString& text, int nIndex, int& nMinLength, int& nMaxLength) const override
    {
        MeasureValue(text, m_positions[nIndex], nMinLength, nMaxLength);
        return m_positions[nIndex];
    }
    bool IsCandidateEndAt(const KxString& text, int nPosition) const override
    {
        const int* pFound = std::lower_bound(m_positions.begin(), m_positions.end(), nPosition);
        if (CanBeEmpty() && pFound != m_positions.end() && *pFound == nPosition)
            return true;
        if (pFound == m_positions.begin())
            return false;
        // A value that starts later never ends earlier, so the last candidate before the place reaches farthest.
        int nMinLength;
        int nMaxLength;
        MeasureValue(text, pFound[-1], nMinLength, nMaxLength);
        return nPosition <= pFound[-1] + nMaxLength;
    }

protected:
    wchar_t GetConversion() const { return m_chConversion; }
    KxString GetValueText(const KxString& text, int nNextStart) const
    {
        int nMinLength;
        int nMaxLength;
        const int nPosition = GetCandidate(text, 0, nMinLength, nMaxLength);
        return text.MidRange(nPosition, nNextStart >= 0 ? nNextStart : nPosition + nMaxLength);
    }

private:
    bool CanBeEmpty() const { return !m_modifiers.m_bAtLeastOne && !m_modifiers.m_bExactlyOne; }
    bool IsNumber() const { return m_chConversion != L's' && m_chConversion != L'w'; }

    bool IsAllowed(wchar_t ch) const
    {
        const bool bInSet = m_modifiers.m_set.IsEmpty() || m_modifiers.m_set.FindChar(ch) >= 0;
        if (bInSet == m_modifiers.m_bNegatedSet)
            return false;
        if (m_chConversion == L'w')
            return KxStringGlobals::IsSpace(ch);
        return !IsNumber() || AsciiHexDigitValue(ch) < (m_chConversion == L'x' ? 16 : 10);
    }

    void MeasureValue(const KxString& text, int nPosition, int& nMinLength, int& nMaxLength) const
    {
        const int nSign = IsNumber() && (text[nPosition] == L'-' || text[nPosition] == L'+') ? 1 : 0;
        const int nRun = m_runs[nPosition + nSign];
        nMaxLength = nRun > 0 ? nSign + nRun : 0;
        nMinLength = CanBeEmpty() && (nSign == 0 || nRun == 0) ? 0 : 1;
        if (m_modifiers.m_bExactlyOne)
            nMaxLength = std::min(nMaxLength, 1);
    }

    CModifiers m_modifiers;
    wchar_t m_chConversion;
    KxNumberArray<int> m_runs;   // how many allowed characters follow from each place of the text
};

class KxStringParser::CIntVariableNode final : public CVariableNode
{
public:
    CIntVariableNode(const CModifiers& modifiers, wchar_t chConversion, const KxScanOutput& output)
        : CVariableNode(modifiers, chConversion), m_output(output)
    {
    }

    bool ResolveUnique(const KxString& text, int nNextStart, int& nEnd) override
    {
        if (!CNode::ResolveUnique(text, nNextStart, nEnd))
            return false;
        const KxString value = GetValueText(text, nNextStart);
        nEnd += value.GetLength();
        if (m_output.m_pInt64)
            *m_output.m_pInt64 = value.ToInt64();
        else
            *m_output.m_pInt = GetConversion() == L'x' ? int(value.HexToInt()) : value.ToInt();
        return true;
    }

private:
    KxScanOutput m_output;
};

class KxStringParser::CStringVariableNode final : public CVariableNode
{
public:
    CStringVariableNode(const CModifiers& modifiers, wchar_t chConversion, KxString* pString)
        : CVariableNode(modifiers, chConversion), m_pString(pString)
    {
    }

    bool ResolveUnique(const KxString& text, int nNextStart, int& nEnd) override
    {
        if (!CNode::ResolveUnique(text, nNextStart, nEnd))
            return false;
        *m_pString = GetValueText(text, nNextStart);
        nEnd += m_pString->GetLength();
        return true;
    }

private:
    KxString* m_pString;
};

KxStringParser::KxStringParser(const KxString& text, const KxString& pattern, bool bCaseSensitive,
                               const KxScanOutput* pOutputs, int nOutputs)
    : m_text(text), m_pattern(pattern), m_bCaseSensitive(bCaseSensitive), m_pOutputs(pOutputs), m_nOutputs(nOutputs)
{
}

bool KxStringParser::Parse()
{
    if (!Compile())
        return false;
    for (CNode* pNode : m_nodes)
        pNode->FindCandidates(m_text);
    return Match() && Collect();
}

// False for a pattern that breaks the rules or asks for other outputs than there are.
bool KxStringParser::Compile()
{
    const int nLength = m_pattern.GetLength();
    int n = 0;
    if (m_pattern.StartsWithChar(L'^', false))
    {
        m_nodes.Add(new CPositionNode(true));
        n = 1;
    }
    while (n < nLength)
    {
        if (m_pattern[n] == L'%')
        {
            if (!CompileVariable(++n))
                return false;
        }
        else if (m_pattern[n] == L'\\')
        {
            if (n + 1 == nLength)
                return false;
            CompileText(n + 1, n + 2);
            n += 2;
        }
        else if (m_pattern[n] == L'$' && n + 1 == nLength)
        {
            m_nodes.Add(new CPositionNode(false));
            n++;
        }
        else
        {
            const int nSpecial = m_pattern.FindOneOf(L"\\%^$", n + 1);
            const int nEnd = nSpecial < 0 ? nLength : nSpecial;
            CompileText(n, nEnd);
            n = nEnd;
        }
    }
    return true;
}

void KxStringParser::CompileText(int nStart, int nEnd)
{
    m_nodes.Add(new CTextNode(m_pattern.MidRange(nStart, nEnd), m_bCaseSensitive));
}

// modifiers type, from behind the '%'
bool KxStringParser::CompileVariable(int& nPos)
{
    CVariableNode::CModifiers modifiers;
    for (; wcschr(L"+*?[", m_pattern[nPos]); nPos++)
    {
        if (!m_pattern[nPos])
            return false;
        if (m_pattern[nPos] == L'[')
        {
            if (!CompileSet(++nPos, modifiers.m_set, modifiers.m_bNegatedSet))
                return false;
            continue;
        }
        modifiers.m_bAtLeastOne = m_pattern[nPos] == L'+';
        modifiers.m_bExactlyOne = m_pattern[nPos] == L'?';
    }
    if (m_nOutputs == 0)
        return false;

    const wchar_t chConversion = m_pattern[nPos++];
    const KxScanOutput& output = *m_pOutputs;
    if (output.m_pString && wcschr(L"sw", chConversion))
        m_nodes.Add(new CStringVariableNode(modifiers, chConversion, output.m_pString));
    else if ((output.m_pInt && wcschr(L"dx", chConversion)) || (output.m_pInt64 && chConversion == L'l'))
        m_nodes.Add(new CIntVariableNode(modifiers, chConversion, output));
    else
        return false;
    m_pOutputs++;
    m_nOutputs--;
    return true;
}

// ['!'] {character | character '-' character} ']', from behind the '['; ends on the ']'
bool KxStringParser::CompileSet(int& nPos, KxString& set, bool& bNegated) const
{
    const int nLength = m_pattern.GetLength();
    bNegated = m_pattern[nPos] == L'!';
    if (bNegated)
        nPos++;
    for (; nPos < nLength && m_pattern[nPos] != L']'; nPos++)
    {
        const wchar_t chFirst = m_pattern[nPos];
        const bool bRange = nPos + 2 < nLength && m_pattern[nPos + 1] == L'-';
        if (bRange)
            nPos += 2;
        const wchar_t chLast = m_pattern[nPos];
        if (chLast < chFirst)
            return false;
        for (wchar_t ch = chFirst; ch <= chLast; ch++)
            set.AppendChar(ch);
    }
    return nPos < nLength;
}

// One pass over the elements: drops the places that do not fit any place of a neighbour. False when none are left.
bool KxStringParser::Narrow(bool& bChanged)
{
    bChanged = false;
    for (int n = 0; n < m_nodes.GetCount(); n++)
    {
        CNode& node = *m_nodes[n];
        const CNode* pPrevious = n > 0 ? m_nodes[n - 1] : nullptr;
        const CNode* pNext = n + 1 < m_nodes.GetCount() ? m_nodes[n + 1] : nullptr;
        const auto Fits = [&](int nIndex)
        {
            int nMinLength;
            int nMaxLength;
            const int nPosition = node.GetCandidate(m_text, nIndex, nMinLength, nMaxLength);
            return (!pPrevious || pPrevious->IsCandidateEndAt(m_text, nPosition)) &&
                   (!pNext || pNext->m_positions.HasInRange(nPosition, nMinLength, nMaxLength));
        };
        bChanged |= node.m_positions.Filter(Fits);
        if (node.m_positions.IsEmpty())
            return false;
    }
    return true;
}

// Where the neighbours leave a choice, the first element takes its leftmost place and the others their rightmost.
bool KxStringParser::Match()
{
    for (;;)
    {
        bool bChanged = true;
        while (bChanged)
            if (!Narrow(bChanged))
                return false;
        CNode** ppOpen = std::find_if(m_nodes.begin(), m_nodes.end(),
                                      [](const CNode* pNode) { return pNode->m_positions.GetCount() > 1; });
        if (ppOpen == m_nodes.end())
            return true;
        (*ppOpen)->m_positions.ReduceToOne(ppOpen == m_nodes.begin());
    }
}

bool KxStringParser::Collect()
{
    int nEnd = 0;
    for (int n = 0; n < m_nodes.GetCount(); n++)
    {
        const int nNextStart = n + 1 < m_nodes.GetCount() ? m_nodes[n + 1]->m_positions[0] : -1;
        if (!m_nodes[n]->ResolveUnique(m_text, nNextStart, nEnd))
            return false;
    }
    if (!m_nodes.IsEmpty())
    {
        m_before = m_text.Left(m_nodes[0]->m_positions[0]);
        m_after = m_text.MidToEnd(nEnd);
    }
    return true;
}
