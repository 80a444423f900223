/*
 * Hashes text, adds and removes escapes, quotes and numbering, and expands marked sections through
 * a callback. The hash methods share one template and differ in width, case folding and in how
 * they find the end of the text. Unescaping and marker removal can only shorten the text, so they
 * work inside the string's buffer with a write index that never passes the read index. Escaping
 * and expanding can lengthen it, so they build a new string and move it in at the end.
 */
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/IKxStringExpandCallback.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/IKxTextService.h"

#include <algorithm>

// Four characters a step, since each multiplication has to wait for the one before it.
template <class HASH, class Fold>
static HASH HashChars(const wchar_t* pText, const wchar_t* pEnd, Fold FoldChar)
{
    constexpr HASH FACTOR = 65599;
    // The cast to unsigned keeps a signed wchar_t from being sign-extended into a 64-bit hash.
    const auto GetValue = [&](int n) { return HASH(unsigned(FoldChar(pText[n]))); };
    HASH nHash = 0;
    // Multiplying out (((h*F + a)*F + b)*F + c)*F + d gives this sum, so the result equals that of
    // the loop below, one character at a time. Unsigned overflow wraps alike in both, which makes
    // the step size invisible in the hash.
    for (; pEnd - pText >= 4; pText += 4)
        nHash = nHash * (FACTOR * FACTOR * FACTOR * FACTOR) + GetValue(0) * (FACTOR * FACTOR * FACTOR) +
                GetValue(1) * (FACTOR * FACTOR) + GetValue(2) * FACTOR + GetValue(3);
    for (; pText < pEnd; pText++)
        nHash = nHash * FACTOR + GetValue(0);
    return nHash;
}

// Up to the end, or up to the terminator when it is null.
template <class HASH>
static HASH HashRange(const wchar_t* pText, const wchar_t* pEnd, bool bIgnoreCase)
{
    // A null text hashes like an empty one, to 0.
    if (!pText)
        return 0;
    if (!pEnd)
        pEnd = pText + wcslen(pText);
    if (bIgnoreCase)
        return HashChars<HASH>(pText, pEnd, KxStringGlobals::ToLower);
    return HashChars<HASH>(pText, pEnd, [](wchar_t ch) { return ch; });
}

uint64_t KxString::GetHash(bool bIgnoreCase) const
{
    // Passing the end includes null characters inside the text, whereas GetHash32 and the static
    // variants stop at the first one. Without such characters GetHash32 equals the low 32 bits of
    // this hash.
    return HashRange<uint64_t>(m_pText, m_pText + GetLength(), bIgnoreCase);
}

uint32_t KxString::GetHash32(bool bIgnoreCase) const
{
    return HashText(m_pText, bIgnoreCase);
}

uint32_t KxString::HashText(const wchar_t* pText, bool bIgnoreCase)
{
    return HashRange<uint32_t>(pText, nullptr, bIgnoreCase);
}

uint64_t KxString::HashText64(const wchar_t* pText, bool bIgnoreCase)
{
    return HashRange<uint64_t>(pText, nullptr, bIgnoreCase);
}

// How a control character is written behind the escape character.
static wchar_t ToEscapeLetter(wchar_t ch)
{
    switch (ch)
    {
    case L'\b':
        return L'b';
    case L'\t':
        return L't';
    case L'\n':
        return L'n';
    case L'\f':
        return L'f';
    case L'\r':
        return L'r';
    // An unchanged result tells AddBackslashEscapes that the character has no letter of its own.
    default:
        return ch;
    }
}

bool KxString::EscapeCharacters(const KxString& set, wchar_t chEscape)
{
    KxString result;
    for (int n = 0; n < GetLength(); n++)
    {
        const wchar_t ch = m_pText[n];
        const bool bInSet = set.FindChar(ch) >= 0;
        // The escape character is doubled even if the set lacks it; otherwise UnescapeCharacters
        // would take it for the start of an escape. With the set "," and a backslash, "a,b\"
        // becomes "a\,b\\".
        if (bInSet || ch == chEscape)
            result.AppendChar(chEscape);
        result.AppendChar(bInSet && wcschr(L"\r\n\t", ch) ? ToEscapeLetter(ch) : ch);
    }
    // Any change adds an escape character, so an equal length means that the text is as before.
    if (result.GetLength() != GetLength())
        *this = std::move(result);
    return true;
}

bool KxString::UnescapeCharacters(wchar_t chEscape)
{
    const int nFirst = FindChar(chEscape);
    if (nFirst < 0)
        return true;
    const int nLength = GetLength();
    wchar_t* pBuffer = GetBuffer();
    int nWrite = nFirst;
    for (int nRead = nFirst; nRead < nLength; nRead++)
    {
        wchar_t ch = pBuffer[nRead];
        // An escape character at the very end has nothing to act on and is kept. Elsewhere the
        // character behind it is consumed with it, so a doubled one yields one and does not start
        // another escape.
        if (ch == chEscape && nRead + 1 < nLength)
        {
            ch = pBuffer[++nRead];
            ch = ch == L'r' ? L'\r' : ch == L'n' ? L'\n' : ch == L't' ? L'\t' : ch == L'0' ? L'\0' : ch;
        }
        pBuffer[nWrite++] = ch;
    }
    // The length is passed explicitly because "\0" can have put a null character into the text.
    ReleaseBuffer(nWrite);
    return true;
}

bool KxString::AddBackslashEscapes()
{
    if (FindOneOf(L"\b\t\n\f\r\"\\") < 0)
        return true;
    KxString result;
    for (int n = 0; n < GetLength(); n++)
    {
        const wchar_t ch = m_pText[n];
        if (ToEscapeLetter(ch) != ch || ch == L'"' || ch == L'\\')
            result.AppendChar(L'\\');
        result.AppendChar(ToEscapeLetter(ch));
    }
    *this = std::move(result);
    return true;
}

bool KxString::IsEscapedAt(int nIndex, wchar_t chEscape) const
{
    if (nIndex < 1 || nIndex >= GetLength())
        return false;
    // Escape characters pair up from the start of their run, so an odd count before the index
    // leaves one for this character. With two of them, at 1 and 2, the character at 3 is not
    // escaped; with three, the one behind them is.
    int nBefore = nIndex;
    while (nBefore > 0 && m_pText[nBefore - 1] == chEscape)
        nBefore--;
    return (nIndex - nBefore) % 2 != 0;
}

int KxString::FindUnescaped(wchar_t ch, wchar_t chEscape, int nStart) const
{
    int nFound = FindChar(ch, nStart);
    while (nFound >= 0 && IsEscapedAt(nFound, chEscape))
        nFound = FindChar(ch, nFound + 1);
    return nFound;
}

// "&File" -> "File", "Save && Exit" -> "Save & Exit".
bool KxString::RemoveMarkerChar(wchar_t ch)
{
    const int nLength = GetLength();
    const int nFirst = FindChar(ch);
    // A marker that occurs only as the last character marks nothing and stays.
    if (nFirst < 0 || nFirst == nLength - 1)
        return true;
    wchar_t* pBuffer = GetBuffer();
    int nWrite = nFirst;
    for (int nRead = nFirst; nRead < nLength; nRead++)
    {
        // The character behind a marker is copied without being looked at, which is how a doubled
        // marker leaves one.
        if (pBuffer[nRead] == ch && nRead + 1 < nLength)
            nRead++;
        pBuffer[nWrite++] = pBuffer[nRead];
    }
    ReleaseBuffer(nWrite);
    return true;
}

KxString KxString::QuoteForShell() const
{
    KxString result(*this);
    // A shell's single quotes cannot contain a single quote, so each one closes the quotes, adds
    // an escaped quote and reopens them: it's becomes 'it'\''s'.
    result.Replace(L"'", L"'\\''");
    return L'\'' + result + L'\'';
}

bool KxString::KeepFirstLine()
{
    // A text without "\n" is left alone and gives false, even if it holds a lone "\r".
    const int nBreak = FindChar(L'\n');
    if (nBreak < 0)
        return false;
    DeleteAfter(nBreak > 0 && m_pText[nBreak - 1] == L'\r' ? nBreak - 1 : nBreak, true);
    return true;
}

void KxString::StripNumbering(bool bLeading, bool bTrailing)
{
    // wcschr also finds the terminator, so a null character has to be excluded first.
    const auto IsNumbering = [](wchar_t ch) { return KxStringGlobals::IsDigit(ch) || (ch && wcschr(L",.- :()", ch)); };
    const wchar_t* pEnd = m_pText + GetLength();
    const wchar_t* pFirst = std::find_if_not<const wchar_t*>(m_pText, pEnd, IsNumbering);
    // A text of nothing but numbering, such as "2001", is kept. This exit also guarantees the
    // backward loop below a character to stop at. "01 - Song (2)" loses five characters in front
    // and four behind.
    if (pFirst == pEnd)
        return;
    const wchar_t* pLast = pEnd;
    while (IsNumbering(pLast[-1]))
        pLast--;
    DeleteEnds(bLeading ? int(pFirst - m_pText) : 0, bTrailing ? int(pEnd - pLast) : 0);
}

// Removes what is left of brackets and dashes when the texts between them were empty.
void KxString::CleanSeparators()
{
    static constexpr const wchar_t* RULES[][2] = {{L"[]", L""},      {L"()", L""},    {L" -  - ", L" - "},
                                                  {L" -  (", L" ("}, {L" - )", L")"}, {L"( - ", L"("},
                                                  {L" -   ", L"  "}};
    int nChanges;
    // One removal can create the next case: "[()]" becomes "[]" in the first pass and is emptied
    // in the second. The loop ends because every rule shortens the text.
    do
    {
        nChanges = 0;
        for (const auto& [pSearch, pReplace] : RULES)
            nChanges += Replace(pSearch, pReplace);
    } while (nChanges > 0);
    TrimRightChars(L" -");
    // Removing a prefix can uncover blanks or another prefix, so both are tried again until
    // neither prefix is there.
    do
        TrimLeftChar(L' ');
    while (RemovePrefix(L"- ", true) || RemovePrefix(L": ", true));
    if (TextEquals(m_pText, L"x"))
        Empty();
}

bool KxString::HasMixedCase() const
{
    const auto HasClass = [&](unsigned nClass)
    {
        return std::any_of(m_pText, m_pText + GetLength(),
                           [=](wchar_t ch) { return KxStringGlobals::IsClass(ch, nClass); });
    };
    return HasClass(KxStringGlobals::UPPER) && HasClass(KxStringGlobals::LOWER);
}

void KxString::ApplyTextServiceTransform()
{
    IKxTextService* pService = KxTools::GetTextService();
    if (!pService)
        return;
    pService->Transform(GetBuffer());
    ReleaseBuffer();
}

bool KxString::ExpandDelimited(const KxString& open, const KxString& close, IKxStringExpandCallback* pCallback,
                               wchar_t chEscape, void* pUserData)
{
    if (!pCallback)
        return false;
    if (open.IsEmpty() || close.IsEmpty() || Find(open) < 0)
        return true;
    // A marker right behind the escape character counts as plain text, and the escape character
    // stays in the result.
    const auto IsMarkerAt = [&](int n, const KxString& marker)
    { return MatchesAt(n, marker, marker.GetLength(), true) && !(chEscape && n > 0 && m_pText[n - 1] == chEscape); };

    KxStringArray levels;   // the result, then the text of each section that is open
    levels.Add(KxString());
    for (int n = 0; n < GetLength();)
    {
        const int nInner = levels.GetCount() - 1;
        // The opening marker is tested first, so a section can close only if the two markers
        // differ.
        if (IsMarkerAt(n, open))
        {
            levels.Add(KxString());
            n += open.GetLength();
        }
        else if (nInner > 0 && IsMarkerAt(n, close))
        {
            // Sections are expanded from the inside out. In "a{b{c}}" the callback first gets "c",
            // its replacement is appended to "b", and then the outer section is passed with that
            // already in it. The replacement starts as the section with its markers, which is what
            // remains if the callback leaves it alone.
            KxString replacement = open + levels[nInner] + close;
            pCallback->Expand(levels[nInner], replacement, pUserData);
            levels.RemoveAt(nInner);
            levels[nInner - 1] += replacement;
            n += close.GetLength();
        }
        else
            levels[nInner].AppendChar(m_pText[n++]);
    }
    *this = levels.Join(open);   // sections without an end stay as they were
    return true;
}
