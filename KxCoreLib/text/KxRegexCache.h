#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <regex>

// Regular expressions (ECMAScript) that are compiled once and kept, newest first. Belongs to one thread at a time.
class KxRegexCache
{
public:
    explicit KxRegexCache(int nMaximum) : m_nMaximum(nMaximum) {}   // negative: without limit

    // Valid until the entry makes room for another. Throws std::regex_error for a pattern that does not compile.
    const std::wregex* GetRegex(const KxString& pattern, uint32_t nOptions);

    // The first match: what its groups hold, where it starts, and how much text follows it. The cache and both
    // positions may be null. False without a match and for a pattern that does not compile.
    static bool Search(const KxString& subject, const KxString& pattern, KxStringArray& groups, bool bCaseSensitive,
                       KxRegexCache* pCache, int* pPosition, int* pCharsAfter);
    // The groups of all matches in one list. True also when nothing matched.
    static bool SearchAll(const KxString& subject, const KxString& pattern, KxStringArray& groups, bool bCaseSensitive,
                          KxRegexCache* pCache);

private:
    struct CEntry
    {
        KxString m_pattern;
        uint32_t m_nOptions;
        std::wregex m_regex;
    };

    KxOwnedPtrArray<CEntry> m_entries;
    int m_nMaximum;
};
