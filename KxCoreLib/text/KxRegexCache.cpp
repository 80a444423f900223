#include "KxCoreLib/text/KxRegexCache.h"

#include <algorithm>
#include <locale>
#include <memory>
#include <pthread.h>

namespace
{

// Without case, an expression folds letters as comparisons of texts do. The standard tables know the English ones
// alone.
class CLetterFolding : public std::ctype<wchar_t>
{
protected:
    using std::ctype<wchar_t>::do_tolower;
    using std::ctype<wchar_t>::do_toupper;
    wchar_t do_tolower(wchar_t ch) const override { return KxStringGlobals::ToLower(ch); }
    wchar_t do_toupper(wchar_t ch) const override { return KxStringGlobals::ToUpper(ch); }
};

}   // namespace

const std::wregex* KxRegexCache::GetRegex(const KxString& pattern, uint32_t nOptions)
{
    for (const CEntry* pEntry : m_entries)
        if (pEntry->m_nOptions == nOptions && pEntry->m_pattern == pattern)
            return &pEntry->m_regex;
    const auto nSyntax = std::regex_constants::syntax_option_type(nOptions);
    std::unique_ptr<CEntry> pNew(new CEntry{pattern, nOptions, std::wregex()});
    pNew->m_regex.imbue(std::locale(std::locale::classic(), new CLetterFolding));
    pNew->m_regex.assign(pattern.GetText(), nSyntax);
    m_entries.InsertAt(0, pNew.get());
    const CEntry* pEntry = pNew.release();
    if (m_nMaximum >= 0)
        m_entries.RemoveAt(std::max(m_nMaximum, 1), m_entries.GetCount());
    return &pEntry->m_regex;
}

static bool HasBackReference(const KxString& pattern)
{
    for (int n = pattern.FindChar('\\'); n >= 0; n = pattern.FindChar('\\', n + 2))
        if (KxStringGlobals::IsDigit(pattern.GetText()[n + 1]))
            return true;
    return false;
}

static uint32_t GetOptions(const KxString& subject, const KxString& pattern, bool bCaseSensitive)
{
    auto nOptions = std::regex_constants::ECMAScript;
    if (!bCaseSensitive)
        nOptions |= std::regex_constants::icase;
    // The usual matcher recurses for every character. The other one takes the longest alternative instead of the first
    // and knows no back references.
    if (subject.GetLength() > (HasBackReference(pattern) ? 100000 : 2000))
        nOptions |= std::regex_constants::__polynomial;
    return uint32_t(nOptions);
}

// Calls the function where recursion has room, whatever stack the caller's thread has. False: it was not called.
template <class F>
static bool CallOnLargeStack(F function)
{
    constexpr size_t STACK_SIZE = 256 << 20;   // only what is used of it takes memory
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setstacksize(&attributes, STACK_SIZE);
    const auto Start = [](void* pFunction) -> void*
    {
        (*static_cast<F*>(pFunction))();
        return nullptr;
    };
    pthread_t thread;
    const bool bStarted = pthread_create(&thread, &attributes, Start, &function) == 0;
    pthread_attr_destroy(&attributes);
    return bStarted && pthread_join(thread, nullptr) == 0;
}

static void AppendGroups(KxStringArray& groups, const std::wcmatch& match)
{
    for (size_t n = 1; n < match.size(); n++)
        groups.Add(match[n].str().c_str());
}

// Calls the search with the expression; false when that does not compile or the engine gives up.
template <class Search>
static bool WithRegex(const KxString& subject, const KxString& pattern, bool bCaseSensitive, KxRegexCache* pCache,
                      Search SearchWith)
{
    bool bResult = false;
    const auto Run = [&]
    {
        try
        {
            KxRegexCache once(1);
            const uint32_t nOptions = GetOptions(subject, pattern, bCaseSensitive);
            bResult = SearchWith(*(pCache ? pCache : &once)->GetRegex(pattern, nOptions));
        }
        catch (const std::exception&)
        {
        }
    };
    constexpr int SHORT = 100;
    if (subject.GetLength() <= SHORT && pattern.GetLength() <= SHORT)
        Run();
    else
        CallOnLargeStack(Run);
    return bResult;
}

bool KxRegexCache::Search(const KxString& subject, const KxString& pattern, KxStringArray& groups, bool bCaseSensitive,
                          KxRegexCache* pCache, int* pPosition, int* pCharsAfter)
{
    const KxString held(subject);   // it may be one of the groups that go
    groups.RemoveAll();
    const auto SearchFirst = [&](const std::wregex& regex)
    {
        std::wcmatch match;
        if (!std::regex_search(held.GetText(), match, regex))
            return false;
        if (match.position() > 0 && match.position() >= held.GetLength())
            return false;   // an empty match behind the text
        AppendGroups(groups, match);
        if (pPosition)
            *pPosition = int(match.position());
        if (pCharsAfter)
            *pCharsAfter = int(match.suffix().length());
        return true;
    };
    return WithRegex(held, pattern, bCaseSensitive, pCache, SearchFirst);
}

bool KxRegexCache::SearchAll(const KxString& subject, const KxString& pattern, KxStringArray& groups,
                             bool bCaseSensitive, KxRegexCache* pCache)
{
    const KxString held(subject);
    groups.RemoveAll();
    const auto SearchEach = [&](const std::wregex& regex)
    {
        const wchar_t* pEnd = held.GetText() + wcslen(held);
        for (std::wcregex_iterator it(held.GetText(), pEnd, regex), end; it != end; ++it)
            AppendGroups(groups, *it);
        return true;
    };
    return WithRegex(held, pattern, bCaseSensitive, pCache, SearchEach);
}
