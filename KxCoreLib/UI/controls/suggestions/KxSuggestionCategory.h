#pragma once

#include "KxCoreLib/UI/controls/suggestions/KxSuggestionResult.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/system/KxThread.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <optional>

class IKxTextService;
class KxSuggestion;

// One source of suggestions, which searches in a thread of its own. Nobody waits for a search, except who deletes the
// category: what is typed while one is still ending is searched after it. What the search reads changes only between
// searches, so only the results have a lock. The most derived class calls Stop(-1) first in its destructor.
class KxSuggestionCategory : public KxThread
{
public:
    using CResults = CReferenceCountedObjectSmartPtr<KxSuggestionResultArray>;

    KxSuggestionCategory(KxSuggestion* pOwner, const KxString& name);
    ~KxSuggestionCategory() override;

    bool SetStopRequested(bool bStop) override;

    virtual bool SetSearch(const KxString& text);
    virtual bool ApplyResult(KxSuggestionResult* pResult);   // the category may be deleted in it
    virtual bool ClearCache();                               // forgets all that was found
    virtual bool Reset() { return true; }
    virtual KxString GetName() { return m_name; }
    virtual KxString GetHeaderText(bool bSearching, int nCount, bool& bItalic);   // empty: no header
    virtual bool ShowWhenEmpty() { return false; }
    virtual bool SearchOnEmptyText() { return false; }
    virtual KxString GetSearchingSuffix() { return {}; }
    virtual bool IsExclusive() { return false; }   // then no other category is searched
    virtual bool HidePopupOnApply() { return true; }
    virtual bool UseCache() { return true; }
    virtual bool CanRefine() { return true; }   // a longer text finds a part of what a shorter one found
    virtual bool ShowTopResults() { return true; }
    virtual bool Search() = 0;                       // on the category's thread: fills the pending results
    virtual bool OnBeforeSearch() { return true; }   // on the window's thread: copies what the search reads
    virtual bool Apply(KxSuggestionResult* pResult) = 0;

    // The results stay the current ones until UnlockResults.
    CResults LockResults(bool& bSearching);
    void UnlockResults();

protected:
    bool Run() override;
    int OnMessage(uint32_t nMessage, int64_t nParameter) override;

    float ScoreText(const KxString& text, bool bWordStarts);   // 0: no match
    void AddResult(const KxString& text, bool bWordStarts, KxUniqueList<int64_t, int64_t>& seen, int nValue);
    void StoreInCache();   // m_resultLock is held

    // For the search
    KxString m_searchText;
    KxStringArray m_words;
    wchar_t m_singleCharacter = 0;   // in lower case, when nothing else was typed
    IKxTextService* m_pTextService = nullptr;
    CResults m_pending;

private:
    void SetResults(const CResults& results);

    KxSuggestion* m_pOwner;
    KxString m_name;
    std::optional<KxString> m_next;   // to be searched when the running search has ended
    KxCriticalSection m_resultLock;
    CResults m_current;                                        // m_resultLock
    KxStringToOwnedPtrMap<KxString, true, CResults> m_cache;   // m_resultLock; by search text
    bool m_bComplete = false;                                  // m_resultLock: the results answer the search text
};
