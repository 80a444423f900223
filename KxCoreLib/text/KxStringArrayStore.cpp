/*
 * Fills arrays of texts from a stored text, numbers or a file, and writes them back. Serialize
 * puts down a version, the count and then the elements, and Deserialize has to read them in just
 * that order. Deserialize, SetNumberRange and LoadFromFile drop the old elements, while
 * AppendNumbers keeps them.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "KxCoreLib/text/KxFitsInMemory.h"

static constexpr int FORMAT_VERSION = 1;

KxString KxStringArray::Serialize() const
{
    KxString text;
    text.AppendLengthPrefixedInt(FORMAT_VERSION);
    text.AppendLengthPrefixedInt(m_nCount);
    for (const KxString& element : *this)
        text.AppendLengthPrefixed(element);
    return text;
}

bool KxStringArray::Deserialize(const KxString& text)
{
    const KxString source = text;   // the text may be one of the elements
    RemoveAll();
    int nPosition = 0;
    // The elements are gone by now, so another version leaves the array empty.
    if (source.ReadLengthPrefixedInt(nPosition, 0) != FORMAT_VERSION)
        return false;
    const int nCount = source.ReadLengthPrefixedInt(nPosition, 0);
    // Every element takes characters, so a higher count is not one that was written.
    if (nCount > source.GetLength())
        return false;
    for (int n = 0; n < nCount; n++)
    {
        KxString element;
        source.ReadLengthPrefixed(nPosition, element, L"");
        Add(element);
    }
    return true;
}

bool KxStringArray::AppendNumbers(const KxNumberArray<int>& numbers)
{
    for (const int nNumber : numbers)
    {
        KxString text;
        text.SetNumberInt(nNumber);
        Add(text);
    }
    return true;
}

bool KxStringArray::SetNumberRange(int nFirst, int nCount)
{
    RemoveAll();
    for (int n = 0; n < nCount; n++)
    {
        KxString text;
        // Added in 64 bits, so a range may run past the int limit: from 2147483647 the second
        // number is 2147483648.
        text.SetNumberInt64(int64_t(nFirst) + n);
        Add(text);
    }
    return true;
}

bool KxStringArray::LoadFromFile(const wchar_t* pName, unsigned nEncoding, const wchar_t* pSeparator)
{
    KxString text;
    // Read before the elements go, because pName may point into one of them.
    const bool bLoaded = text.LoadFromFile(pName, nEncoding);
    RemoveAll();
    if (!bLoaded)
        return false;
    const auto SplitText = [&]
    {
        // Files may end lines with "\r\n"; without this "a\r\n\r\nb" would hold no "\n\n" to split
        // at.
        if (TextEquals(pSeparator, L"\n") || TextEquals(pSeparator, L"\n\n"))
            text.Remove(L'\r');
        return Split(text, pSeparator);
    };
    if (FitsInMemory(SplitText))
        return true;
    // Drops the pieces that a failed split may have added.
    RemoveAll();
    return false;
}

bool KxStringArray::SaveToFile(const KxString& fileName, unsigned nEncoding, const wchar_t* pSeparator) const
{
    return Join(pSeparator).SaveToFile(fileName, nEncoding);
}
