/*
 * Edits texts in place: inserting, appending, deleting and replacing, with an edit distance at the
 * end. Methods that can lengthen the text work out the new length in 64 bits, pass it through
 * CheckLength, get room from GrowTo and set the length last. Deletions move the kept characters
 * down within the buffer and release it with the shorter length. A source that lies inside the
 * text itself needs care, since growing may move the block.
 */
#include "KxCoreLib/text/KxString.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <new>
#include <utility>
#include <vector>

static void CopyChars(wchar_t* pTo, const wchar_t* pFrom, int nCount)
{
    // The ranges may overlap when characters move within one buffer, which memmove allows. A count
    // of 0 passes no pointer on, so pFrom may then be null.
    if (nCount > 0)
        memmove(pTo, pFrom, size_t(nCount) * sizeof(wchar_t));
}

int KxString::CheckLength(int64_t nLength)
{
    // Callers add in 64 bits, so a sum too big for an int arrives here whole instead of wrapped to
    // a negative number.
    if (nLength > INT_MAX - 2)
        throw std::bad_alloc();
    return int(nLength);
}

void KxString::Grow(int nLength, int nGrowBy)
{
    // With a step, the capacity is the next multiple above length and terminator: length 10 and
    // step 8 give (11 / 8 + 1) * 8 = 16. For a shared block 20 | 15 gives 31.
    const int64_t nChars = nGrowBy > 0  ? ((int64_t(nLength) + 1) / nGrowBy + 1) * nGrowBy
                           : IsShared() ? nLength | 15   // a copy gets some room to grow too
                                        : RoundUpCapacity(nLength);
    // The text moves to another block, so pointers into the old one must not be used after this.
    ReplaceBlock(GetData()->m_pManager->CreateString(m_pText, GetLength(), CheckLength(nChars), true, true, true));
}

// Puts nCount characters in the place of nRemove; the range lies within the text.
void KxString::Splice(int nIndex, int nRemove, const wchar_t* pText, int nCount)
{
    // Moving the tail could overwrite a source within this text, and growing could leave it
    // behind. The copy lies outside, so the inner call goes straight on.
    if (nCount > 0 && OwnsText(pText))
    {
        KxString source;
        source.SetChars(pText, nCount);
        Splice(nIndex, nRemove, source, nCount);
        return;
    }
    const int nLength = GetLength();
    const int nNewLength = CheckLength(int64_t(nLength) - nRemove + nCount);
    // Room for the longer of both lengths, as the tail is still read at its old place when the
    // text shrinks.
    wchar_t* pBuffer = GrowTo(std::max(nLength, nNewLength), -1);
    // The tail moves before the new characters are written over its old place. With "abcdef",
    // index 1, 2 removed and 3 put in, "def" moves from 3 to 4 and the length becomes 7.
    CopyChars(pBuffer + nIndex + nCount, pBuffer + nIndex + nRemove, nLength - nIndex - nRemove);
    CopyChars(pBuffer + nIndex, pText, nCount);
    SetLength(nNewLength);
}

void KxString::SetAt(int nIndex, wchar_t ch)
{
    const int nLength = GetLength();
    if (nIndex < 0 || nIndex >= nLength)
        return;
    GetBuffer()[nIndex] = ch;
    // A zero character ends the text at its place.
    ReleaseBuffer(ch ? nLength : nIndex);
}

int KxString::InsertChar(int nIndex, wchar_t ch)
{
    // An index equal to the length appends. Any other index outside the text changes nothing, and
    // the length is returned all the same.
    if (nIndex >= 0 && nIndex <= GetLength())
        Splice(nIndex, 0, &ch, 1);
    return GetLength();
}

int KxString::Insert(int nIndex, const wchar_t* pText)
{
    return pText && *pText ? InsertText(nIndex, pText) : GetLength();
}

int KxString::InsertText(int nIndex, const wchar_t* pText)
{
    if (nIndex >= 0 && nIndex <= GetLength())
        Splice(nIndex, 0, pText, LengthOf(pText));
    return GetLength();
}

void KxString::ReplaceAt(int nIndex, const wchar_t* pText, int nCount)
{
    nIndex = std::clamp(nIndex, 0, GetLength());
    // The count is cut to what lies behind the index: in a text of 5 characters, index 3 and count
    // 10 replace 2.
    Splice(nIndex, std::clamp(nCount, 0, GetLength() - nIndex), pText, LengthOf(pText));
}

void KxString::Append(const wchar_t* pText, int nCount, int nGrowBy)
{
    if (!pText || nCount < 0)
        nCount = 0;
    const int nLength = GetLength();
    const int nNewLength = CheckLength(int64_t(nLength) + nCount);
    // The old text is kept, so a source within it is found again at the same place.
    const ptrdiff_t nOwnOffset = OwnsText(pText) ? pText - m_pText : -1;
    wchar_t* pBuffer = GrowTo(nNewLength, nGrowBy);
    CopyChars(pBuffer + nLength, nOwnOffset >= 0 ? pBuffer + nOwnOffset : pText, nCount);
    SetLength(nNewLength);
}

void KxString::Append4(const wchar_t* pText1, int nCount1, const wchar_t* pText2, int nCount2, const wchar_t* pText3,
                       int nCount3, const wchar_t* pText4, int nCount4, int nGrowBy)
{
    // GrowTo could move the block away from under the pieces, so they are joined in a text of
    // their own first.
    if (OwnsText(pText1) || OwnsText(pText2) || OwnsText(pText3) || OwnsText(pText4))
    {
        KxString joined;
        for (const auto& [pText, nCount] :
             {std::pair(pText1, nCount1), {pText2, nCount2}, {pText3, nCount3}, {pText4, nCount4}})
            joined.Append(pText, nCount);
        Append(joined, joined.GetLength(), nGrowBy);
        return;
    }
    // Null pieces and negative counts become 0 here, so that the sum and the copying below agree.
    const std::pair<const wchar_t*, int> aPieces[] = {{pText1, pText1 ? std::max(nCount1, 0) : 0},
                                                      {pText2, pText2 ? std::max(nCount2, 0) : 0},
                                                      {pText3, pText3 ? std::max(nCount3, 0) : 0},
                                                      {pText4, pText4 ? std::max(nCount4, 0) : 0}};
    const int nLength = GetLength();
    int64_t nTotal = nLength;
    for (const auto& [pText, nCount] : aPieces)
        nTotal += nCount;
    const int nNewLength = CheckLength(nTotal);
    // Room for all pieces is made once, and pEnd then walks through it.
    wchar_t* pEnd = GrowTo(nNewLength, nGrowBy) + nLength;
    for (const auto& [pText, nCount] : aPieces)
    {
        CopyChars(pEnd, pText, nCount);
        pEnd += nCount;
    }
    SetLength(nNewLength);
}

void KxString::AppendNewlines(int nCount)
{
    if (nCount < 1)
        return;
    const int nLength = GetLength();
    const int nNewLength = CheckLength(int64_t(nLength) + nCount);
    wmemset(GrowTo(nNewLength, -1) + nLength, L'\n', size_t(nCount));
    SetLength(nNewLength);
}

void KxString::AppendString(const KxString& s)
{
    if (IsEmpty())
        *this = s;
    else
        Append(s, s.GetLength(), -1);
}

KxString& KxString::operator+=(const KxString& s)
{
    AppendString(s);
    return *this;
}

void KxString::AppendNarrow(const char* pText, int nLength)
{
    if (!pText)
        return;
    // A negative length means that pText is terminated.
    const int nCount = nLength < 0 ? CheckLength(int64_t(strlen(pText))) : nLength;
    if (nCount < 1)
        return;
    const int nOldLength = GetLength();
    const int nNewLength = CheckLength(int64_t(nOldLength) + nCount);
    // Each byte becomes the character of the same number. Without the step through uint8_t a
    // signed char such as 0xE9 would be extended to a negative value.
    std::transform(pText, pText + nCount, GrowTo(nNewLength, -1) + nOldLength,
                   [](char ch) { return wchar_t(uint8_t(ch)); });
    SetLength(nNewLength);
}

void KxString::Prepend(const KxString& s)
{
    if (s.IsEmpty())
        return;
    if (IsEmpty())
        *this = s;
    else
        Splice(0, 0, s, s.GetLength());
}

void KxString::PrependChars(wchar_t ch, int nCount)
{
    if (nCount < 1)
        return;
    const int nLength = GetLength();
    const int nNewLength = CheckLength(int64_t(nLength) + nCount);
    wchar_t* pBuffer = GrowTo(nNewLength, -1);
    // The old text must move up before the fill overwrites its beginning.
    CopyChars(pBuffer + nCount, pBuffer, nLength);
    wmemset(pBuffer, ch, size_t(nCount));
    SetLength(nNewLength);
}

int KxString::Remove(wchar_t ch)
{
    const int nLength = GetLength();
    wchar_t* pBuffer = GetBuffer();
    // Closes the gaps in one pass; what lies behind the returned end is cut off by the release.
    const int nNewLength = int(std::remove(pBuffer, pBuffer + nLength, ch) - pBuffer);
    ReleaseBuffer(nNewLength);
    return nLength - nNewLength;
}

void KxString::DeleteEnds(int nLeft, int nRight)
{
    nLeft = std::max(nLeft, 0);
    nRight = std::max(nRight, 0);
    if (nLeft == 0 && nRight == 0)
        return;
    // In 64 bits, because two large counts would overflow an int. Deleting 1 and 2 from "abcdef"
    // leaves 3 characters, "bcd".
    const int64_t nNewLength = int64_t(GetLength()) - nLeft - nRight;
    if (nNewLength <= 0)
    {
        Empty();
        return;
    }
    wchar_t* pBuffer = GetBuffer();
    if (nLeft > 0)
        CopyChars(pBuffer, pBuffer + nLeft, int(nNewLength));
    ReleaseBuffer(int(nNewLength));
}

void KxString::Delete(int nIndex, int nCount)
{
    // The end is capped, so a count of INT_MAX deletes through to the end of the text. A negative
    // index uses up part of the count: -1 and 3 delete the first two characters.
    RemoveRange(nIndex, int(std::min<int64_t>(int64_t(nIndex) + nCount, INT_MAX)));
}

bool KxString::DeleteBefore(int nIndex, bool bIncluding)
{
    if (nIndex < 0)
        return false;
    // The check against INT_MAX keeps the addition from overflowing.
    DeleteLeft(bIncluding && nIndex < INT_MAX ? nIndex + 1 : nIndex);
    return true;
}

void KxString::DeleteAfter(int nIndex, bool bIncluding)
{
    // The number of characters to keep: in "abcdef" index 2 keeps "ab" when it is included in the
    // deletion, else "abc".
    const int64_t nKeep = int64_t(nIndex) + (bIncluding ? 0 : 1);
    DeleteRight(int(std::clamp<int64_t>(GetLength() - nKeep, 0, GetLength())));
}

bool KxString::TruncateAtLastChar(wchar_t ch, bool bIncluding, int nCount)
{
    const int nIndex = ReverseFindChar(ch);
    if (nIndex < 0)
        return false;
    // A count of -1 deletes all the rest; other counts delete from the character found and keep
    // what follows.
    if (nCount == -1)
        DeleteAfter(nIndex, bIncluding);
    else
        Delete(nIndex, nCount);
    return true;
}

bool KxString::TruncateAtLastText(const wchar_t* pText, bool bIncludingText, bool bCaseSensitive)
{
    const int nIndex = ReverseFind(pText, bCaseSensitive);
    if (nIndex < 0)
        return false;
    // To keep the text found, the cut moves behind it: "a/b/c" with "/" is found at 3, cut at 4
    // and becomes "a/b/".
    DeleteAfter(bIncludingText ? nIndex : nIndex + LengthOf(pText), true);
    return true;
}

// Each pair is a start and an end, the end not included, and the pairs must ascend by start. From
// "abcdefgh" the pairs 1, 3 and 5, 6 leave "a", "de" and "gh".
int KxString::RemoveRanges(const int* pPairs, int nPairs)
{
    if (nPairs < 1)
        return nPairs;
    const int nLength = GetLength();
    wchar_t* pBuffer = GetBuffer();
    int nRead = 0;
    int nWrite = 0;
    const auto KeepUpTo = [&](int nEnd)
    {
        if (nRead >= nEnd)
            return;
        CopyChars(pBuffer + nWrite, pBuffer + nRead, nEnd - nRead);
        nWrite += nEnd - nRead;
        nRead = nEnd;
    };
    for (int n = 0; n < nPairs; n++)
    {
        KeepUpTo(std::min(pPairs[2 * n], nLength));
        // The larger value lets ranges overlap: one that ends inside an earlier range does not
        // bring removed characters back.
        nRead = std::max(nRead, pPairs[2 * n + 1]);
    }
    KeepUpTo(nLength);
    ReleaseBuffer(nWrite);
    return nPairs;
}

bool KxString::RemoveRange(int nStart, int nEnd)
{
    const int aPair[] = {nStart, nEnd};
    RemoveRanges(aPair, 1);
    return true;
}

// Counts the insertions, deletions and replacements that turn one text into the other, ignoring
// case. The result is at most nMax or else INT_MAX: "kitten" and "sitting" give 3 with a limit of
// 3 and INT_MAX with 2.
int KxString::EditDistance(const KxString& other, int nMax) const
{
    const int nWidth = GetLength();
    const int nHeight = other.GetLength();
    // Each step changes the length by one at most, so the difference in length is a lower bound.
    if (std::abs(nWidth - nHeight) > nMax)
        return INT_MAX;

    std::vector<int> row(size_t(nWidth) + 1);   // the distances of this text's beginnings from the other's
    for (int nColumn = 0; nColumn <= nWidth; nColumn++)
        row[size_t(nColumn)] = nColumn;
    for (int nRow = 1; nRow <= nHeight; nRow++)
    {
        const wchar_t chOther = KxStringGlobals::ToLower(other[nRow - 1]);
        // One row serves for the whole table, so the value up and to the left is saved before it
        // is overwritten.
        int nDiagonal = std::exchange(row[0], nRow);
        for (int nColumn = 1; nColumn <= nWidth; nColumn++)
        {
            const int nAbove = row[size_t(nColumn)];
            const bool bSame = KxStringGlobals::ToLower(m_pText[nColumn - 1]) == chOther;
            row[size_t(nColumn)] = bSame ? nDiagonal : 1 + std::min({nAbove, nDiagonal, row[size_t(nColumn) - 1]});
            nDiagonal = nAbove;
        }
        // Each of the rows that are left brings the distance down by one at most.
        if (row.back() - (nHeight - nRow) > nMax)
            return INT_MAX;
    }
    return row.back();
}

bool KxString::IsSimilar(const KxString& other) const
{
    // One difference for each four characters of this text, up to 3: length 3 allows none, 8
    // allows 2 and 40 allows 3. The other text's length plays no part in the limit, so swapping
    // the two can change the answer.
    const int nAllowed = std::min(GetLength() / 4, 3);
    return EditDistance(other, nAllowed) <= nAllowed;
}

bool KxString::ContainsCharInRange(wchar_t low, wchar_t high) const
{
    if (unsigned(high) <= unsigned(low))
        return false;
    // Compared as unsigned, since wchar_t is signed on some platforms.
    return std::any_of(m_pText, m_pText + GetLength(),
                       [&](wchar_t ch) { return unsigned(ch) >= unsigned(low) && unsigned(ch) <= unsigned(high); });
}
