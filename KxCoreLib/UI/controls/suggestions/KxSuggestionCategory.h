#pragma once

#include "KxCoreLib/UI/controls/suggestions/KxSuggestionResult.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "KxCoreLib/system/KxThread.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxStringMap.h"

class IKxTextService;
class KxSuggestion;

// One source of suggestions, which searches in a thread of its own. The window's thread stops it before it changes what
// to search for, so only the results have a lock. The most derived class calls Stop(-1) first in its destructor.
class KxSuggestionCategory : public KxThread
{
public:
    using CResults = CReferenceCountedObjectSmartPtr<KxSuggestionResultArray>;

    KxSuggestionCategory(KxSuggestion* pOwner, const KxString& name);
    ~KxSuggestionCategory() override;

    bool Stop(int nTimeout = -1) override;

    virtual bool SetSearch(const KxString& text);
    virtual bool ApplyResult(KxSuggestionResult* pResult);
    virtual bool ClearCache();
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

    // The results stay as they are until UnlockResults.
    CResults LockResults(bool& bSearching);
    void UnlockResults();

protected:
    bool Run() override;
    int OnMessage(uint32_t nMessage, int64_t nParameter) override;

    float ScoreText(const KxString& text, bool bFlag);   // 0: no match
    void AddResult(const KxString& text, bool bFlag, KxUniqueList<int64_t, int64_t>& seen, int nValue);
    void StoreInCache();

    KxSuggestion* m_pOwner;
    KxString m_searchText;
    KxStringArray m_words;
    wchar_t m_singleCharacter = 0;   // in lower case, when nothing else was typed
    IKxTextService* m_pTextService = nullptr;
    uint32_t m_nFindFlags = 0;
    CResults m_pending;   // m_resultLock

private:
    KxCriticalSection m_resultLock;
    KxString m_name;
    CResults m_current;   // m_resultLock
    KxStringToOwnedPtrMap<KxString, true, CResults> m_cache;
    bool m_bComplete = false;   // m_resultLock: the current results answer the search text
    bool m_bRefine = false;     // the search text begins with the one before
};
