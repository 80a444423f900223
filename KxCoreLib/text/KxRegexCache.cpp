#include "KxCoreLib/text/KxRegexCache.h"

#include <algorithm>
#include <memory>

const std::wregex* KxRegexCache::GetRegex(const KxString& pattern, uint32_t nOptions)
{
    for (const CEntry* pEntry : m_entries)
        if (pEntry->m_nOptions == nOptions && pEntry->m_pattern == pattern)
            return &pEntry->m_regex;
    const auto nSyntax = std::regex_constants::syntax_option_type(nOptions);
    std::unique_ptr<CEntry> pNew(new CEntry{pattern, nOptions, std::wregex(pattern.GetText(), nSyntax)});
    m_entries.InsertAt(0, pNew.get());
    const CEntry* pEntry = pNew.release();
    if (m_nMaximum >= 0)
        m_entries.RemoveAt(std::max(m_nMaximum, 1), m_entries.GetCount());
    return &pEntry->m_regex;
}

static uint32_t GetOptions(const KxString& subject, bool bCaseSensitive)
{
    auto nOptions = std::regex_constants::ECMAScript;
    if (!bCaseSensitive)
        nOptions |= std::regex_constants::icase;
    // The usual matcher recurses for every character and would overflow the stack.
    if (subject.GetLength() > 2000)
        nOptions |= std::regex_constants::__polynomial;
    return uint32_t(nOptions);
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
    try
    {
        KxRegexCache once(1);
        return SearchWith(*(pCache ? pCache : &once)->GetRegex(pattern, GetOptions(subject, bCaseSensitive)));
    }
    catch (const std::exception&)
    {
        return false;
    }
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
