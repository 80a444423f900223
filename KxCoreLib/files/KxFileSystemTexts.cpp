/*
 * Turns arbitrary texts into usable file names and paths, and converts byte counts to readable
 * sizes and back. Both cleaning methods rely on ReplaceInvalidFilenameCharacters, which also
 * rejects '/', so each deals with slashes before calling it. CleanFilename can then cut an
 * overlong path through ShortenFilename. Formatting and parsing of sizes share one unit table.
 */
#include "KxCoreLib/files/KxFileSystem.h"

#include <cwchar>
#include <iterator>
#include <limits>

static constexpr int MAX_PATH_LENGTH = 4088;

// Also removes dots before separators when asked.
static void RemoveBlanksAtSeparators(KxString& text, bool bRemoveDots)
{
    const int nLength = text.GetLength();
    wchar_t* const pText = text.GetBuffer(nLength);
    int nOut = 0;
    for (int n = 0; n < nLength; n++)
    {
        const wchar_t ch = pText[n];
        if (ch == L' ' && nOut > 0 && pText[nOut - 1] == L'\\')
            continue;
        // A loop, because blanks and dots can alternate before a separator: with bRemoveDots "a.
        // .\b" shrinks to "a\b". nOut never passes n, so no unread character is overwritten.
        while (ch == L'\\' && nOut > 0 && (pText[nOut - 1] == L' ' || (bRemoveDots && pText[nOut - 1] == L'.')))
            nOut--;
        pText[nOut++] = ch;
    }
    text.ReleaseBuffer(nOut);
}

void KxFileSystem::CleanFilename(KxString& text, bool bIsPath, wchar_t chReplacement, bool bLimitLength,
                                 bool bKeepDotBackslash)
{
    text.Trim();
    // Separators wait as '\' because the replacement of invalid characters turns '/' into '_' but
    // leaves '\' alone; they become '/' again below.
    text.ReplaceChar(L'/', L'\\');
    if (bIsPath)
        RemoveBlanksAtSeparators(text, !bKeepDotBackslash);
    ReplaceInvalidFilenameCharacters(text, L'_');
    if (!bIsPath)
        text.ReplaceChar(L'\\', chReplacement);
    text.ReplaceChar(L'\\', L'/');
    if (bIsPath && bLimitLength && text.GetLength() > MAX_PATH_LENGTH)
        ShortenFilename(text, text.GetLength() - MAX_PATH_LENGTH);
}

void KxFileSystem::ReplaceInvalidFilenameCharacters(KxString& text, wchar_t chReplacement)
{
    // A zero character has to take the first branch, since wcschr would find it as the end of its
    // list.
    for (int n = 0; n < text.GetLength(); n++)
        if (text[n] >= 0 && text[n] < L' ')
            text.SetAt(n, L' ');
        else if (wcschr(L":/*?\"<>|", text[n]))
            text.SetAt(n, chReplacement);
}

void KxFileSystem::MakeValidFilename(KxString& text, wchar_t chReplacement)
{
    text.Trim();
    // Must precede the call below, which would turn '/' into '_' whatever chReplacement is.
    text.ReplaceChar(L'/', chReplacement);
    ReplaceInvalidFilenameCharacters(text, L'_');
    if (text.StartsWithChar(L'.', false))
        text.SetAt(0, chReplacement);
}

// Takes the characters from the end of the title; folder and extension stay.
bool KxFileSystem::ShortenFilename(KxString& path, int nCount)
{
    // For "/a/title.mp3" and nCount 3 the title spans 3 to 8, two characters remain and the result
    // is "/a/ti.mp3". A dot inside a folder name is ignored. If fewer than two characters would
    // remain, the path stays unchanged.
    const int nTitle = path.ReverseFindChar(L'/') + 1;
    const int nDot = path.ReverseFindChar(L'.');
    const int nTitleEnd = nDot >= nTitle ? nDot : path.GetLength();
    if (nTitleEnd - nTitle - nCount < 2)
        return false;
    path.Delete(nTitleEnd - nCount, nCount);
    return true;
}

// Largest unit first: FormatFileSize takes the first one that fits, and ParseFileSize expects
// petabytes at index 0.
static constexpr struct
{
    const wchar_t* m_pName;
    int64_t m_nBytes;
} aUnits[] = {{L"PB", int64_t(1) << 50}, {L"TB", int64_t(1) << 40}, {L"GB", 1 << 30}, {L"MB", 1 << 20}, {L"KB", 1024}};

KxString KxFileSystem::FormatFileSize(int64_t nBytes)
{
    // Negating as unsigned yields 2^63 for the lowest int64_t, where a signed negation would
    // overflow.
    const uint64_t nAbsolute = nBytes < 0 ? -uint64_t(nBytes) : uint64_t(nBytes);
    KxString text;
    text.SetNumberUInt64(nAbsolute);
    const wchar_t* pUnit = L"bytes";
    for (const auto& unit : aUnits)
        if (nAbsolute >= uint64_t(unit.m_nBytes))
        {
            const double dValue = double(nAbsolute) / double(unit.m_nBytes);
            text.SetDouble(dValue >= 100 ? 0 : 1, false, 0, 0, dValue);
            pUnit = unit.m_pName;
            break;
        }
    text.AppendChar(L' ');
    text += pUnit;
    if (nBytes < 0)
        text.InsertChar(0, L'-');
    return text;
}

int64_t KxFileSystem::ParseFileSize(const KxString& text)
{
    double dBytes = text.ToDouble();
    KxString upper = text;
    upper.MakeUpper();
    // "PB" may stand beside one of the others, which is then the unit of the petabytes.
    const bool bPetabytes = upper.Find(aUnits[0].m_pName) >= 0;
    // "1 KB PB" gives 1 * 2^50 * 1024 = 2^60. A text without a known unit counts as bytes.
    if (bPetabytes)
        dBytes *= double(aUnits[0].m_nBytes);
    for (const auto* pUnit = aUnits + 1; pUnit != std::end(aUnits); pUnit++)
        if (upper.Find(pUnit->m_pName) >= 0)
        {
            dBytes *= double(pUnit->m_nBytes);
            break;
        }
    // Converting a double outside the range of int64_t is undefined, so such values are clamped
    // before the cast.
    if (dBytes >= 0x1p63)
        return std::numeric_limits<int64_t>::max();
    return dBytes <= -0x1p63 ? std::numeric_limits<int64_t>::min() : int64_t(dBytes);
}

bool KxFileSystem::IsAbsolutePath(const wchar_t* pPath)
{
    return pPath && (pPath[0] == L'/' || (pPath[0] == L'~' && pPath[1] == L'/'));
}

void KxFileSystem::EnsureTrailingSlash(KxString& text)
{
    text.EnsureTrailingChar(L'/');
}

void KxFileSystem::RemoveTrailingSlash(KxString& text)
{
    text.TrimRightChar(L'/');
}
