#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"

// Where the value of one variable of a pattern goes.
struct KxScanOutput
{
    KxScanOutput(int* pInt) : m_pInt(pInt) {}
    KxScanOutput(int64_t* pInt64) : m_pInt64(pInt64) {}
    KxScanOutput(KxString* pString) : m_pString(pString) {}

    int* m_pInt = nullptr;
    int64_t* m_pInt64 = nullptr;
    KxString* m_pString = nullptr;
};

// Matches a text against a pattern in the manner of scanf, for the length of one scan. The pattern holds literal text,
// '^' at its start, '$' at its end, a backslash before a character of its own, and variables:
//   % [+ one or more, the default | * any number | ? exactly one] [[characters] or [!characters]] type
// with the types d (int), x (int, hexadecimal), l (int64_t), s (KxString) and w (KxString, white space only).
// Every element starts out with all places where it could stand; neighbours narrow these down to one. The match is the
// leftmost one, and a variable takes as much as the elements behind it leave. Outputs change only with a match.
class KxStringParser
{
public:
    KxStringParser(const KxString& text, const KxString& pattern, bool bCaseSensitive, const KxScanOutput* pOutputs,
                   int nOutputs);

    bool Parse();
    const KxString& GetBefore() const { return m_before; }   // the text around the match, empty without one
    const KxString& GetAfter() const { return m_after; }

private:
    // The places where an element could start, ascending.
    class CPositions : public KxNumberArray<int>
    {
    public:
        bool HasInRange(int nBase, int nMin, int nMax) const;
        void ReduceToOne(bool bKeepFirst);
        template <class Keep>
        bool Filter(Keep MustStay);   // true when some went
    };

    class CNode
    {
    public:
        virtual ~CNode() = default;
        virtual void FindCandidates(const KxString& text) = 0;
        // The place at the index and how much the element can cover from there.
        virtual int GetCandidate(const KxString& text, int nIndex, int& nMinLength, int& nMaxLength) const = 0;
        virtual bool IsCandidateEndAt(const KxString& text, int nPosition) const = 0;
        // With one place left: stores the value, which ends where the next element starts (-1: none follows).
        virtual bool ResolveUnique(const KxString& text, int nNextStart, int& nEnd);

        CPositions m_positions;
    };

    class CPositionNode;
    class CTextNode;
    class CVariableNode;
    class CIntVariableNode;
    class CStringVariableNode;

    bool Compile();
    bool CompileVariable(int& nPos);
    bool CompileSet(int& nPos, KxString& set, bool& bNegated) const;
    void CompileText(int nStart, int nEnd);
    bool Match();
    bool Narrow(bool& bChanged);
    bool Collect();

    KxString m_text;
    KxString m_pattern;
    bool m_bCaseSensitive;
    const KxScanOutput* m_pOutputs;
    int m_nOutputs;
    KxOwnedPtrArray<CNode> m_nodes;
    KxString m_before;
    KxString m_after;
};

template <class... Outputs>
bool KxString::Scan(const KxString& pattern, bool bCaseSensitive, Outputs*... pOutputs) const
{
    KxString before;
    KxString after;
    return ScanWithRest(pattern, before, after, bCaseSensitive, pOutputs...);
}

template <class... Outputs>
bool KxString::ScanWithRest(const KxString& pattern, KxString& before, KxString& after, bool bCaseSensitive,
                            Outputs*... pOutputs) const
{
    const KxScanOutput aOutputs[] = {pOutputs..., static_cast<int*>(nullptr)};
    KxStringParser parser(*this, pattern, bCaseSensitive, aOutputs, int(sizeof...(Outputs)));
    const bool bMatched = parser.Parse();
    before = parser.GetBefore();
    after = parser.GetAfter();
    return bMatched;
}
