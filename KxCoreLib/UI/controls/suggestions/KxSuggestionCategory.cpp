/*
 * Searches on a thread of its own and keeps the results for the popup. SetSearch answers from the
 * cache or from what is known where it can, and otherwise starts the thread; Run fills a pending
 * list and makes it current only when it is finished. The thread then posts a message, and
 * OnMessage ends it, starts the text that came in meanwhile, and refreshes the popup. The current
 * list and its completeness are shared with the thread under m_resultLock.
 */
#include "KxCoreLib/UI/controls/suggestions/KxSuggestionCategory.h"

#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxStringManager.h"
#include "interfaces/IKxDialogService.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <memory>

static constexpr int PRIORITY = -1;   // of the threads: below the window's
static constexpr uint32_t MESSAGE_SEARCH_ENDED = 1;
static constexpr uint32_t FIND_MODE = KX_FIND_NO_CASE | 8;   // 8: for suggestions
static constexpr int WAIT_MESSAGE_DELAY = 50;                // ms

KxSuggestionCategory::KxSuggestionCategory(KxSuggestion* pOwner, const KxString& name)
    : m_pOwner(pOwner), m_name(name), m_current(new KxSuggestionResultArray)
{
}

KxSuggestionCategory::~KxSuggestionCategory()
{
    // A derived class whose Search uses members of its own must stop the thread in its own
    // destructor, as they are gone by now.
    KxThread::Stop(-1);
}

bool KxSuggestionCategory::SetStopRequested(bool bStop)
{
    // Stopping also forgets the waiting text, so SetSearch sets m_next only after its request.
    if (bStop)
        m_next.reset();
    return KxThread::SetStopRequested(bStop);
}

// Searching

bool KxSuggestionCategory::SetSearch(const KxString& text)
{
    if (IsRunning())
    {
        SetStopRequested(true);
        m_next = text;   // OnMessage goes on with it
        // Either the thread sees the stop request and publishes nothing, or it has published under
        // this lock and the flag is taken back here.
        const KxCriticalSectionLock lock(&m_resultLock);
        m_bComplete = false;
        return true;
    }
    const CResults known = m_current;
    // If "xy" was found nowhere, "xyz" will not be either. A single character proves nothing of
    // the kind, since it is compared with the first letter of a candidate only.
    const bool bFoundNothing = m_bComplete && CanRefine() && m_searchText.GetLength() >= 2 &&
                               text.StartsWith(m_searchText, false) && known->IsEmpty() && !known->m_bTruncated;
    m_bComplete = false;
    m_searchText = text;
    m_words.RemoveAll();
    for (int nPosition = 0; nPosition >= 0;)
        if (const KxString word = text.Tokenize(L" ", nPosition); !word.IsEmpty())
            m_words.Add(word);
    const bool bSingle = m_words.GetCount() == 1 && m_words[0].GetLength() == 1;
    m_singleCharacter = bSingle ? KxStringGlobals::ToLower(m_words[0][0]) : L'\0';
    m_pTextService = KxTools::GetTextService();

    const auto* pCached = UseCache() ? m_cache.Lookup(text) : nullptr;
    if (text.IsEmpty() && !SearchOnEmptyText())
        SetResults(new KxSuggestionResultArray);
    else if (pCached)
        SetResults(*pCached->m_value);
    else if (bFoundNothing)   // nor does a longer text
        SetResults(known);
    else
    {
        // Runs on the calling thread while the search thread is not yet started, so it may prepare
        // what Search reads.
        OnBeforeSearch();
        Start(PRIORITY, true);
    }
    return true;
}

void KxSuggestionCategory::SetResults(const CResults& results)
{
    // Run calls this with the lock already held, so the lock must let the same thread in twice.
    const KxCriticalSectionLock lock(&m_resultLock);
    m_current = results;
    m_bComplete = true;
    StoreInCache();
}

bool KxSuggestionCategory::Run()
{
    m_pending = new KxSuggestionResultArray;
    const bool bFound = Search();
    {
        const KxCriticalSectionLock lock(&m_resultLock);
        if (bFound && !IsStopRequested())
            SetResults(m_pending);
    }
    m_pending.Reset();
    // Posted after a stopped search too, because OnMessage is what starts the waiting text.
    PostMainThreadMessage(MESSAGE_SEARCH_ENDED, bFound);
    return true;
}

int KxSuggestionCategory::OnMessage(uint32_t nMessage, int64_t /*nParameter*/)
{
    if (nMessage != MESSAGE_SEARCH_ENDED)
        return 1;
    // Taken before Stop, since a stop request clears m_next. Stop in turn must come before
    // SetSearch, which would otherwise find the thread running and only queue the text again.
    const std::optional<KxString> next = m_next;
    Stop(-1);   // the message is the last thing that the thread does
    if (next)
        SetSearch(*next);
    m_pOwner->RequestRefresh();
    return 1;
}

void KxSuggestionCategory::StoreInCache()
{
    m_cache.SetAt(m_searchText, new CResults(m_current));
}

bool KxSuggestionCategory::ClearCache()
{
    const KxCriticalSectionLock lock(&m_resultLock);
    m_cache.RemoveAll();
    // A new list instead of emptying the old one, which a caller may still be holding.
    m_current = new KxSuggestionResultArray;
    m_bComplete = false;
    return true;
}

KxSuggestionCategory::CResults KxSuggestionCategory::LockResults(bool& bSearching)
{
    // The lock stays held on return, so each call needs an UnlockResults; until then the thread
    // cannot publish. While a search runs, the list is an earlier one.
    m_resultLock.Lock();
    bSearching = !m_bComplete;
    return m_current;
}

void KxSuggestionCategory::UnlockResults()
{
    m_resultLock.Unlock();
}

// Scores: the more of the candidate was typed, and the nearer to its start, the higher.

float KxSuggestionCategory::ScoreText(const KxString& text, bool bWordStarts)
{
    if (text.IsEmpty())
        return 0;
    if (m_singleCharacter)
        return KxStringGlobals::ToLower(text[0]) == m_singleCharacter ? 1.0F : 0.0F;
    if (m_searchText.IsEmpty())
        return 1;
    if (!m_pTextService)
        return 0;
    const uint32_t nMode = bWordStarts ? FIND_MODE | KX_FIND_WORD_START : FIND_MODE;
    int nFirst = INT_MAX;   // without any word, the score comes out below zero
    int nWholeWords = 0;
    for (const KxString& word : m_words)
    {
        const int nFound = m_pTextService->Find(text, word, nMode);
        // Every word must occur, in whatever order; one that is missing rules the candidate out.
        if (nFound < 0)
            return 0;
        nFirst = std::min(nFirst, nFound);
        nWholeWords += m_pTextService->Find(text, word, FIND_MODE | KX_FIND_WORD_START | KX_FIND_WORD_END) >= 0;
    }
    const float fLength = float(text.GetLength());
    // For "ann", "Joanna" is found at 2 of 6: 3/6 * (1 - 2/6) = 0.33. "Ann" itself gets 1, doubled
    // for the whole word and times 1.5 for the start: 3.
    const float fScore = float(m_searchText.GetLength()) / fLength * (1 - float(nFirst) / fLength);
    return std::ldexp(fScore, nWholeWords) * (nFirst == 0 ? 1.5F : 1.0F);
}

void KxSuggestionCategory::AddResult(const KxString& text, bool bWordStarts, KxUniqueList<int64_t, int64_t>& seen,
                                     int nValue)
{
    const float fScore = ScoreText(text, bWordStarts);
    // The score is checked first, so candidates that do not match leave no trace in the list of
    // those seen.
    if (fScore > 0 && seen.Add(text.GetHash32(true)))
        m_pending->Add(new KxSuggestionResult(text, fScore, KxString::FromInt(nValue)));
}

// What the popup shows, and what becomes of it

KxString KxSuggestionCategory::GetHeaderText(bool bSearching, int nCount, bool& bItalic)
{
    bItalic = false;
    if (bSearching)
        return GetName() + GetSearchingSuffix();
    return nCount == 0 ? GetName() + L" (no results)" : GetName();
}

bool KxSuggestionCategory::ApplyResult(KxSuggestionResult* pResult)
{
    bool& bApplying = *KxSuggestion::GetApplyingFlag();
    // The old value is put back afterwards, so that applying within applying does not clear the
    // flag too early. While it is set, a text changed by Apply starts no new search.
    const bool bWasApplying = std::exchange(bApplying, true);
    if (HidePopupOnApply())
        m_pOwner->HidePopup();
    IKxDialogService* pDialogs = KxTools::GetDialogService();
    // Lives until the function returns and so covers the whole of Apply; without a dialog service
    // there is no message.
    const std::unique_ptr<IKxWaitMessage> pMessage(
        pDialogs
            ? pDialogs->CreateWaitMessage(Translate(L"Loading..."), WAIT_MESSAGE_DELAY, 0, false, 0, 0, nullptr, 0, 0)
            : nullptr);
    const bool bApplied = Apply(pResult);
    bApplying = bWasApplying;
    return bApplied;
}
