#pragma once

#include "KxCoreLib/files/KxFilename.h"

#include <glob.h>

class KxFileInfo;

// The entries that match a pattern, sorted by the user's language. '*' is the only wildcard and leaves out hidden
// names; a pattern that ends in '/' stands for everything in that folder. Searches once, in the constructor.
class KxFileFind
{
public:
    explicit KxFileFind(const KxString& pattern);
    ~KxFileFind() { Close(); }
    KxFileFind(const KxFileFind&) = delete;
    KxFileFind& operator=(const KxFileFind&) = delete;

    // False after the last match. An entry that vanished since, or a link without a target, comes as an invalid record.
    bool FindNextFile(KxFileInfo& info);
    void Close();
    static bool AnyFileMatches(const KxString& pattern);

private:
    bool m_bActive = false;
    KxFilename m_pattern;
    uint64_t m_nNext = 0;
    glob64_t m_matches = {};
};
