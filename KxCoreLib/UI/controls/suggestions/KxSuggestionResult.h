#pragma once

#include "KxCoreLib/UI/controls/suggestions/CReferenceCountedObject.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxQSort.h"
#include "KxCoreLib/text/KxString.h"

// One text that is offered to the user.
class KxSuggestionResult
{
public:
    KxSuggestionResult(const KxString& text, float fScore, const KxString& value)
        : m_text(text), m_fScore(fScore), m_value(value)
    {
    }
    virtual ~KxSuggestionResult() = default;
    virtual KxSuggestionResult* Clone() { return new KxSuggestionResult(m_text, m_fScore, m_value); }

    KxString m_text;
    float m_fScore;
    KxString m_value;   // the category's own
};

// What one search found. Category, cache and popup share it; nobody changes it once it is shown.
class KxSuggestionResultArray : public KxOwnedPtrArray<KxSuggestionResult, false>,
                                public CReferenceCountedObject,
                                public IKxQSortCompare<KxSuggestionResult*>
{
public:
    int Compare(KxSuggestionResult* const* a, KxSuggestionResult* const* b) override;

    void GetTopResults(int (&indexes)[3]) const;   // -1 where there are fewer
    void Sort();

    bool m_bTruncated = false;   // there were more
    int m_nFirstPinned = -1;     // shown first and second whatever their scores
    int m_nSecondPinned = -1;
};
