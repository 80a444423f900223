/*
 * Provides texts that share their characters until one is written to. An object is just a pointer;
 * length, capacity, reference count and manager lie in the KxStringData that GetData finds from
 * it. Copying raises the count, while AppendChar and GrowTo first ask HasRoomFor, which refuses a
 * shared, locked or full block and so sends them to Grow. GetBuffer locks the block for direct
 * writing, and until ReleaseBuffer sets the length and unlocks it, copies get characters of their
 * own. Larger methods stand in the source files named above each group.
 */
#pragma once

#include "KxCoreLib/text/KxStringManager.h"
#include "interfaces/GUID.h"
#include "interfaces/KxFormatArg.h"

#include <cstdint>
#include <cwchar>

// Named without their headers, since the class takes them by pointer or reference. Code that
// passes one has to include the header that defines it.
class IKxStringExpandCallback;
class KxBuffer;
class KxRegexCache;
class KxStringArray;
template <class T>
class KxNumberArray;
template <class T>
class KxOwnedPtr;

// The wide string of the whole system: one pointer to UTF-32 text in a block that copies share until one of them
// writes. One object belongs to one thread at a time; the shared blocks behind several objects may be used from any
// thread. Not found is -1; a null text counts as empty; positions and counts are in characters.
class KxString
{
public:
    // Construction (KxString.cpp)
    KxString() : m_pText(KxStringGlobals::GetInstance()->GetNilString()) {}
    // Works without a cast, so that a literal can be passed where a const KxString& is wanted. The
    // characters are copied at each such call, and null gives an empty text.
    KxString(const wchar_t* pText);
    explicit KxString(wchar_t ch);
    // A narrow 'x' lands here as well, because its promotion to int beats the conversion to
    // wchar_t: write L'x'. So does a plain 0, which would otherwise be ambiguous between a null
    // text and a character.
    KxString(int) = delete;   // a number is not a character
    // The last three arguments go to FormatIntegerToBuffer, with nFlags made of NumberFlags bits.
    // The digits are written straight into a fresh block of 32 characters, without a buffer in
    // between.
    KxString(int nValue, int nMinDigits, int nBase, int nFlags);
    static KxString FromInt(int nValue) { return KxString(nValue, 0, 10, 0); }
    KxString(const KxString& src);
    // Starts with the nil text and swaps, so the source is left empty but valid and its destructor
    // has something to release. Being noexcept, it lets std::vector move strings instead of
    // copying them when it grows.
    KxString(KxString&& src) noexcept : KxString() { Swap(src); }
    // Gives up one reference. The block lives on as long as other strings hold theirs.
    ~KxString() { KxStringData::Release(GetData()); }
    KxString& operator=(const KxString& src);
    KxString& operator=(KxString&& src);

    // Read from the block, not counted, so it costs the same for each length and includes zeros
    // inside the text. After direct writing it is out of date until ReleaseBuffer.
    int GetLength() const { return GetData()->m_nLength; }
    bool IsEmpty() const { return GetLength() == 0; }
    // Lets a string go wherever a plain text is wanted. The pointer holds until this string
    // changes its block or goes away, so it must not be kept across a call that writes.
    operator const wchar_t*() const { return m_pText; }
    explicit operator bool() const = delete;   // an empty text has a pointer too: ask IsEmpty
    const wchar_t* GetText() const { return m_pText; }
    // An unshared block stays, so its room can be used again and a locked buffer keeps its
    // address. From a shared block the string moves to the nil text, and the others keep theirs.
    void Empty();
    // Exchanges the pointers alone. No count changes, nothing is allocated, and a lock travels
    // with its block, which is why the move assignment looks at locks and managers before it comes
    // here.
    void Swap(KxString& other) noexcept
    {
        wchar_t* pText = m_pText;
        m_pText = other.m_pText;
        other.m_pText = pText;
    }

    // Writable characters for at least nMinChars and a terminator (-1: the current length), until ReleaseBuffer.
    wchar_t* GetBuffer(int nMinChars = -1, bool bExact = false, bool bKeepText = true);
    // For a length that is known beforehand: a new block gets no spare room. The caller fills in
    // the characters and then calls ReleaseBuffer with the length.
    wchar_t* GetNewBuffer(int nLength) { return GetBuffer(nLength, true, false); }   // the old text is lost
    // Ends what GetBuffer began. With -1 the length is found by looking for a zero, so the caller
    // must have written one; a text with zeros inside needs its length given. Calling it on a
    // shared block would write the terminator into the text of the others. Returns the reference
    // count, which is 1 after a lock.
    int ReleaseBuffer(int nNewLength = -1);
    // Moves the text to a smaller block once the unused room, with the terminator counted in it,
    // reaches nSlack. For a length of 10 and a slack of 20, a capacity of 29 stays and one of 30
    // is given back.
    void FreeExtra(int nSlack);
    // Copies the stored length and the terminator, so zeros inside the text come along.
    wchar_t* CopyToNewArray() const;   // freed by the caller with delete[]
    wchar_t* DllStrDup() const;        // for another library, which frees it with DllFree
    // Shares the block like other copies do, in spite of the name. The characters are copied just
    // for a locked string or one with another manager's block.
    KxString GetCopy() const { return *this; }
    KxString Copy() const { return *this; }

    // Setters (KxStringSetters.cpp)
    void AssignChar(wchar_t c);
    void SetChars(const wchar_t* pChars, int nCount);
    void SetPrivateCopy(const KxString& source, bool bExact);
    void SetConcat(const KxString& part1, const KxString& part2);
    void SetConcat(const KxString& part1, const KxString& part2, const KxString& part3);
    void SetRandom(int nLength, bool bLowerCase, bool bUpperCase, bool bDigits);
    void SetGUID(const GUID* pGuid);   // null: a new random one
    GUID ToGUID() const;
    bool ContainsOnly(bool bLetters, bool bDigits, const KxString& extra, int nMinLength, int nMaxLength) const;
    bool ContainsOnlyDigits(int nMinLength, int nMaxLength) const
    {
        return ContainsOnly(false, true, {}, nMinLength, nMaxLength);
    }
    bool IsNumeric(bool bAllowEmpty = false, bool bAllowSeparators = false) const;
    bool RegexSearch(const KxString& pattern, KxStringArray& groups, bool bCaseSensitive, KxRegexCache* pCache,
                     int* pPosition, int* pCharsAfter) const;

    // Editing (KxStringEdit.cpp)
    void SetAt(int nIndex, wchar_t ch);
    int InsertChar(int nIndex, wchar_t ch);
    int Insert(int nIndex, const wchar_t* pText);
    int InsertText(int nIndex, const wchar_t* pText);
    void ReplaceAt(int nIndex, const wchar_t* pText, int nCount);
    void Append(const wchar_t* pText, int nCount, int nGrowBy = -1);
    KxString& AppendChar(wchar_t ch)
    {
        const int nLength = GetLength();
        // Also taken for a shared or locked block, however large it is, so Grow is where this
        // string gets characters of its own. The length was read before, since Grow may replace
        // the block that holds it.
        if (!HasRoomFor(nLength + 1)) [[unlikely]]
            Grow(nLength + 1, -1);
        // Goes where the terminator was, and SetLength puts a new one behind it. The pointer is
        // read again here because Grow may have changed it. A zero is appended like other
        // characters and counts in the length.
        m_pText[nLength] = ch;
        SetLength(nLength + 1);
        return *this;
    }
    void Append4(const wchar_t* pText1, int nCount1, const wchar_t* pText2, int nCount2, const wchar_t* pText3,
                 int nCount3, const wchar_t* pText4, int nCount4, int nGrowBy);
    void AppendNewlines(int nCount);
    void AppendString(const KxString& s);
    KxString& operator+=(const KxString& s);
    void AppendNarrow(const char* pText, int nLength);
    void Prepend(const KxString& s);
    void PrependChars(wchar_t ch, int nCount);
    int Remove(wchar_t ch);
    void DeleteEnds(int nLeft, int nRight);
    void DeleteLeft(int nCount) { DeleteEnds(nCount, 0); }
    void DeleteRight(int nCount) { DeleteEnds(0, nCount); }
    void Delete(int nIndex, int nCount);
    bool DeleteBefore(int nIndex, bool bIncluding);
    void DeleteAfter(int nIndex, bool bIncluding);
    bool TruncateAtLastChar(wchar_t ch, bool bIncluding, int nCount);
    bool TruncateAtLastText(const wchar_t* pText, bool bIncludingText, bool bCaseSensitive);
    int RemoveRanges(const int* pPairs, int nPairs);   // half-open (start, end) pairs, ascending by start
    bool RemoveRange(int nStart, int nEnd);
    int EditDistance(const KxString& other, int nMax) const;
    bool IsSimilar(const KxString& other) const;
    KxString LongestCommonSubsequence(const KxString& other) const;
    bool ContainsCharInRange(wchar_t low, wchar_t high) const;

    // Searching, replacing, trimming (KxStringFind.cpp)
    int FindChar(wchar_t ch, int nStart = 0) const;
    int Find(const wchar_t* pText, int nStart = 0) const;
    int FindNoCase(const wchar_t* pText, int nStart = 0, bool bReturnEnd = false) const;   // needs the tools library
    int FindOneOf(const wchar_t* pSet, int nStart = 0) const;
    int ReverseFindChar(wchar_t ch, int nStart = -1) const;
    int ReverseFindOneOf(const wchar_t* pSet, int nStart = -1) const;
    int ReverseFind(const wchar_t* pText, bool bCaseSensitive) const;
    int ReverseFindText(const wchar_t* pText, bool bCaseSensitive) const;
    int FindNearestMiddle(const wchar_t* pText) const;
    int FindNth(const wchar_t* pText, int n, bool bCaseSensitive) const;
    int CountText(const wchar_t* pText, bool bCaseSensitive) const;
    static bool MatchesPatternBefore(const wchar_t* pText, int nEnd, const unsigned* pPattern, int nCount);
    bool DeleteBeforeChar(wchar_t ch, bool bIncluding);
    bool DeleteAfterChar(wchar_t ch, bool bIncluding, int nStart = 0);
    bool DeleteBeforeText(const wchar_t* pText, bool bIncludingText = true, bool bCaseSensitive = true);
    bool DeleteAfterText(const wchar_t* pText, bool bIncludingText, bool bCaseSensitive, int nStart = 0);
    int RemoveChars(const KxString& set);
    int RemoveText(const KxString& text, bool bCaseSensitive);

    // One hit of ReplaceMany: which of the search texts, and where.
    struct KxStringReplaceHit
    {
        int m_nSearch;
        int m_nPosition;
    };
    int ReplaceMany(const wchar_t* const* ppSearch, const wchar_t* const* ppReplace, int nCount, bool bCaseSensitive,
                    int nMaxReplacements, bool bKeepFound, const wchar_t* pPrefix, const wchar_t* pSuffix);
    int Replace(const wchar_t* pSearch, const wchar_t* pReplace, bool bCaseSensitive = true);
    int ReplaceNoCase(const wchar_t* pSearch, const wchar_t* pReplace, int nMaxReplacements);
    int ReplaceList(const KxStringArray& search, const KxStringArray& replace, bool bCaseSensitive);
    int ReplaceChar(wchar_t chOld, wchar_t chNew);
    int ReplaceFirst(const wchar_t* pSearch, const wchar_t* pReplace, int nStart);
    KxString& TrimLeft();
    KxString& TrimRight();
    KxString& Trim();
    KxString& TrimLeftChar(wchar_t ch);
    KxString& TrimRightChar(wchar_t ch);
    KxString& TrimChar(wchar_t ch);
    KxString& TrimLeftChars(const wchar_t* pSet);
    KxString& TrimRightChars(const wchar_t* pSet);
    KxString& TrimChars(const wchar_t* pSet);

    // Pieces (KxStringPieces.cpp)
    KxString Mid(int nFirst, int nCount) const;
    KxString MidToEnd(int nFirst) const;
    KxString MidRange(int nFirst, int nEnd) const;
    KxString Left(int n) const;
    KxString Right(int n) const;
    KxString Slice(int nStart, int nEnd, int nStep) const;
    KxString LeftOfText(const wchar_t* pText, bool bIncludeText) const;
    KxString AfterText(const wchar_t* pText, int nStart, bool bIgnoreCase, bool bIncludeText) const;
    KxString RightOfLastText(const wchar_t* pText, bool bIncludeText) const;
    KxString LeftOfFirstOf(const KxString& set, bool bWholeIfNotFound = true, bool bIncludeFound = false,
                           int nStart = 0) const;
    KxString RightOfLastOf(const KxString& set, bool bWholeIfNotFound = true, bool bIncludeFound = false) const;
    KxString LeftWhileIn(const KxString& set, bool bIncludeStop) const;
    KxString RightWhileIn(const KxString& set, bool bIncludeStop) const;
    KxString LeftOfFirstChar(wchar_t ch, bool bWholeIfNotFound = true, bool bIncludeFound = false,
                             int nStart = 0) const;
    KxString RightOfLastChar(wchar_t ch, bool bWholeIfNotFound = true, bool bIncludeFound = false) const;
    KxString LeftWhileChar(wchar_t ch, bool bIncludeStop) const;
    KxString RightWhileChar(wchar_t ch, bool bIncludeStop) const;
    bool FindBetween(int& nStart, int& nEnd, const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive,
                     int nFrom = 0, bool bOuter = false, bool bNested = false, bool bToEndIfUnclosed = false) const;
    KxString GetBetweenWithPositions(int& nStart, int& nEnd, const wchar_t* pOpen, const wchar_t* pClose,
                                     bool bCaseSensitive, int nFrom, bool bOuter) const;
    KxString GetBetween(const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive, int nFrom = 0,
                        bool bOuter = false, bool bToEndIfUnclosed = false, bool bNested = false) const;
    bool FindAllBetween(KxNumberArray<int>& positions, const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive,
                        int nFrom, bool bOuter, int nNestMode, bool bClear) const;
    bool GetAllBetween(KxStringArray& pieces, const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive,
                       int nFrom, bool bOuter, bool bNested, bool bClear) const;
    int RemoveBetween(const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive, int nFrom, bool bOuter,
                      bool bAll, bool bNested);
    int RemoveAllBetween(const wchar_t* pOpen, const wchar_t* pClose, bool bCaseSensitive, int nFrom, bool bOuter);
    void ReplaceRange(int nStart, int nEnd, const KxString& replacement);
    void ReplaceBetween(const wchar_t* pOpen, const wchar_t* pClose, const KxString& replacement, bool bCaseSensitive,
                        int nFrom, bool bOuter);

    // Case, prefixes, suffixes, tidying (KxStringCase.cpp, KxStringTidy.cpp, KxStringPath.cpp)
    void MakeUpper();
    void MakeLower();
    bool ContainsUpperCase(int nCount) const;
    bool ContainsLowerCase(int nCount) const;
    void Reverse();
    int ComparePrefix(const wchar_t* pText, bool bCaseSensitive) const;
    int CompareSuffix(const wchar_t* pText, bool bCaseSensitive) const;
    int ComparePrefixOr(const wchar_t* pText, bool bCaseSensitive, int nDefault) const;
    int CompareSuffixOr(const wchar_t* pText, bool bCaseSensitive, int nDefault) const;
    bool StartsWith(const wchar_t* pText, bool bIgnoreCase) const;
    bool EndsWith(const wchar_t* pText, bool bIgnoreCase) const;
    bool StartsWithChar(wchar_t ch, bool bIgnoreCase) const;
    bool EndsWithChar(wchar_t ch, bool bIgnoreCase) const;
    bool RemovePrefix(const wchar_t* pText, bool bCaseSensitive);
    bool RemoveSuffix(const wchar_t* pText, bool bCaseSensitive);
    static int GetLeadingWordLength(const wchar_t* pText);
    void MoveLeadingWordToEnd();
    void MoveTrailingWordToFront();
    void RemoveLeadingWord();
    void RemoveTrailingWord();
    void RemoveLeadingAndTrailingWord();
    bool HasLeadingWord() const;
    bool HasTrailingWord() const;
    int WhichEndHasWord() const;
    void CapitalizeFirstLetter();
    void UnderscoresToBlanks();
    void CollapseBlanks();
    void TidyDashesAndBlanks();
    void SeparateWords();
    void MakePlural();
    static int CountLeadingSymbols(const wchar_t* pText);
    void ReplaceLineBreaks(bool bTrim, const KxString& separator);
    void RemoveRepeatedLines();
    int RemoveTags();
    bool TruncateWithEllipsis(int nMax, bool bFirstLineOnly);
    void IncrementFileTitleNumber(bool bRestartAboveOne);
    void EnsureTrailingBackslash();

    // Length-prefixed tokens "(len:text)" (KxStringTokenText.cpp)
    void AppendLengthPrefixed(const wchar_t* pText);
    void AppendLengthPrefixedInt(int nValue);
    void AppendLengthPrefixedDouble(double dValue);
    static bool IsLengthPrefixed(const wchar_t* pText);
    static bool HasLengthPrefixDigits(const wchar_t* pText);
    bool ReadLengthPrefixed(int& nPos, KxString& out, const wchar_t* pDefault) const;
    int ReadLengthPrefixedInt(int& nPos, int nDefault) const;
    KxString TakeLengthPrefixed(const wchar_t* pDefault, bool bRemove);
    int TakeLengthPrefixedInt(int nDefault, bool bRemove);
    double TakeLengthPrefixedDouble(double dDefault, bool bRemove);

    // Numbers from text (KxStringNumberParse.cpp)
    static int TextToInt(const wchar_t* pText, int* pUsed = nullptr);
    int ToInt() const;
    unsigned ToUInt() const;
    int ToIntSwapped() const;
    int64_t ToInt64() const;
    uint64_t ToUInt64() const;
    int64_t ToInt64WithUnit() const;
    static double ToDouble(const wchar_t* pText, int* pUsed, bool bEitherSeparator, int nMaxChars, bool bAllowExponent);
    // Accepts either decimal separator and an exponent. The limit is the largest int, so in effect
    // the whole text may be read.
    double ToDouble() const { return ToDouble(m_pText, nullptr, true, 0x7FFFFFFF, true); }
    uint32_t HexToInt() const;
    uint64_t HexToInt64() const;
    bool ToBool() const;
    uint32_t ToDottedQuad(bool bHighByteFirst) const;
    bool ToMACAddress(uint8_t* pOut) const;   // 6 bytes

    // Numbers to text (KxStringNumberFormat.cpp)
    enum NumberFlags : unsigned
    {
        // Each flag is one bit, so they combine with |: LOWER_CASE_DIGITS | HEX_PREFIX is 5. A new
        // one has to take the next free bit, 64.
        LOWER_CASE_DIGITS = 1,
        PLUS_SIGN = 2,
        HEX_PREFIX = 4,
        GROUP_DIGITS = 8,
        ORDINAL_SUFFIX = 16,
        BLANKS_FOR_ZEROS = 32,
    };
    // Writes from *pPosition on and moves it behind the last character, so several pieces can
    // follow each other in one buffer. The terminator is up to the caller: the constructor for
    // numbers starts at 0 and puts the zero at the position it gets back.
    static void FormatIntegerToBuffer(wchar_t* pBuffer, int nSize, int* pPosition, int64_t nValue, int nMinDigits,
                                      int nBase, unsigned nFlags);
    // Needed for the upper half of the range: 18446744073709551615 passed as int64_t would arrive
    // as -1.
    static void FormatUnsignedToBuffer(wchar_t* pBuffer, int nSize, int* pPosition, uint64_t nValue, int nMinDigits,
                                       int nBase, unsigned nFlags);
    void SetNumber(int64_t nValue, int nMinDigits, int nBase, unsigned nFlags);
    // With the value alone this gives plain decimal digits: base 10, no padding, no flags. The
    // unsigned forms below exist because 4294967295 would turn into -1 as an int.
    void SetNumberInt(int nValue, int nMinDigits = 0, int nBase = 10, unsigned nFlags = 0);
    void SetNumberInt64(int64_t nValue, int nMinDigits = 0, int nBase = 10, unsigned nFlags = 0);
    void SetNumberUInt(unsigned nValue, int nMinDigits = 0, int nBase = 10, unsigned nFlags = 0);
    void SetNumberUInt64(uint64_t nValue, int nMinDigits = 0, int nBase = 10, unsigned nFlags = 0);
    // Decimals -1: as many as the value holds. Flags: 1 always '.', 2 '+' before non-negative values, 4 no 0 before it.
    static constexpr int DOUBLE_SIZE = 320;   // the largest double has 309 digits
    // The array is taken by reference, so a buffer of another size does not compile and no size
    // has to be passed. Decimals are unsigned here: the -1 for as many as needed arrives as
    // 4294967295 and has to be tested for before it is used as a count.
    static int FormatDoubleToBuffer(wchar_t (&aText)[DOUBLE_SIZE], unsigned nDecimals, bool bFixed,
                                    int nMinIntegerDigits, unsigned nFlags, double dValue);
    void SetDouble(unsigned nDecimals, bool bFixed, int nMinIntegerDigits, unsigned nFlags, double dValue);
    void SetNumberDouble(unsigned nDecimals, bool bFixed, int nMinIntegerDigits, unsigned nFlags, double dValue)
    {
        SetDouble(nDecimals, bFixed, nMinIntegerDigits, nFlags, dValue);
    }
    void SetBool(bool bValue);
    bool IsInteger() const;

    // Formatted text (KxFormat.cpp). A format without arguments is copied as it is.
    void FormatArgs(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount);
    void Format(const wchar_t* pFormat) { FormatArgs(pFormat, nullptr, 0); }
    // Arguments are taken by const reference, so strings and numbers turn into temporary
    // KxFormatArg objects that last until the call returns. Those left out are default ones.
    void Format(const wchar_t* pFormat, const KxFormatArg& arg1, const KxFormatArg& arg2 = {},
                const KxFormatArg& arg3 = {}, const KxFormatArg& arg4 = {});
    void AppendFormatArgs(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount);
    void AppendFormat(const wchar_t* pFormat) { AppendFormatArgs(pFormat, nullptr, 0); }
    void AppendFormat(const wchar_t* pFormat, const KxFormatArg& arg1, const KxFormatArg& arg2 = {},
                      const KxFormatArg& arg3 = {}, const KxFormatArg& arg4 = {});
    template <class... Args>
    void Format20(const wchar_t* pFormat, const Args&... args);   // both in KxFormat.h
    template <class... Args>
    void AppendFormat20(const wchar_t* pFormat, const Args&... args);
    void FormatHex(uint32_t nValue, bool bPrefix);
    void FormatPointer(const void* pValue);
    void SetDottedQuad(uint32_t nValue);

    // Other character sets (KxEncoding.cpp)
    void Set(const wchar_t* pText, int nLength = -1, bool bDetectByteOrder = false, bool bSwapBytes = false);
    void SetWide(const wchar_t* pText, int nLength = -1, bool bDetectByteOrder = false, bool bSwapBytes = false)
    {
        Set(pText, nLength, bDetectByteOrder, bSwapBytes);
    }
    void SetNarrow(const char* pText, int nLength = -1, bool bStopAtNul = true);
    void SetUTF8(const char* pText);
    void SetUTF8WithLength(const char* pText, int nBytes);
    void SetUTF16(const uint16_t* pText, int nLength = -1, bool bDetectByteOrder = false, bool bSwapBytes = false);
    void SetUTF8FromByteString(const KxString& bytes);
    KxString& AssignDeepCopy(const KxString& src);
    void SetFromDllText(wchar_t* pText, bool bFree);
    void ToNarrow(KxOwnedPtr<char>& out, unsigned nCodePage) const;
    void ToUTF8(KxOwnedPtr<char>& out) const;
    void ToUTF16(KxOwnedPtr<uint16_t>& out) const;
    void ToWideCopy(KxOwnedPtr<wchar_t>& out) const;
    KxString ToUTF8ByteString() const;
    char* CopyToNarrow() const;   // freed by the caller with delete[]
    void MakePrintableASCII();

    // Bytes and files (KxByteText.cpp, KxLoadFile.cpp, KxSaveFile.cpp). The encoding codes stand with TextEncoding in
    // KxByteText.h.
    void SetHexFromBytes(const uint8_t* pBytes, unsigned nCount);
    void SetHexBytes(const uint8_t* pBytes, int nCount);
    void SetHexFromBuffer(const KxBuffer& buffer);
    void HexToBuffer(KxBuffer& out) const;
    uint8_t* ToHexBytes(int* pCount) const;   // freed by the caller with delete[]
    void SetBase64(const uint8_t* pBytes, int64_t nCount, bool bLineBreaks);
    void SetBase64FromBuffer(const KxBuffer& buffer, bool bLineBreaks);
    bool Base64ToBuffer(KxBuffer& out) const;
    bool Base64ToBytes(void* pOut, int nSize) const;
    bool SetFromBuffer(KxBuffer& data, unsigned nEncoding, bool bDropZeros);
    // False for an encoding that cannot be written, a folder that cannot be made or a failed
    // write; a file that was there then keeps its content. New folder and file names are cleaned
    // first, so the file can end up under a name that differs from the one given.
    bool SaveToFile(const KxString& fileName, unsigned nEncoding) const;
    bool LoadFromFile(const wchar_t* pName, unsigned nEncoding, bool bDropZeros = false, int64_t nOffset = 0,
                      KxStringArray* pRequestItems = nullptr);
    void IncrementNumberSuffix(bool bRestartAboveOne);

    // Escaped forms of other formats (KxStringEscape.cpp)
    void URLEncode(wchar_t chEscape, bool bKeepSlash);
    KxString GetURLEncoded() const;
    static bool URLNeedsEscape(wchar_t ch, bool bKeepSlash);
    void AppendURLEscapedByte(uint8_t nByte, wchar_t chEscape);
    void URLDecode(wchar_t chEscape = '%', bool bNoDoubleDecoding = true, bool bPlusAsBlank = true);
    void URLDecodePath() { URLDecode('%', true, false); }   // there a plus sign is one
    KxString GetURLDecoded() const;
    void EncodeEntities(unsigned nFlags);
    void DecodeHTMLEntities();
    void DecodeBackslashEscapes(bool bUnicode, bool bHex);
    static bool MatchesPatternBeforeChecked(const void* pUnused, const wchar_t* pText, int nEnd,
                                            const unsigned* pPattern, int nCount);
    // Encrypted is the text as TEXT_UTF32, which decrypting wants to be told.
    uint8_t* EncryptToBytes(unsigned* pSize, const KxString& passPhrase, bool bCBC, const KxString& ivText) const;
    bool EncryptToBase64(const KxString& passPhrase, bool bLineBreaks, bool bCBC, const KxString& ivText);
    bool DecryptBuffer(KxBuffer& cipher, const KxString& passPhrase, unsigned nEncoding, bool bCBC,
                       const KxString& ivText);
    bool DecryptBytes(const uint8_t* pBytes, int nCount, const KxString& passPhrase, unsigned nEncoding, bool bCBC,
                      const KxString& ivText);
    // Always true: a failure leaves an empty text.
    bool DecryptFromBase64(const KxString& passPhrase, unsigned nEncoding, bool bCBC, const KxString& ivText);
    void EnsureTrailingChar(wchar_t ch);
    void AppendPath(const KxString& part);

    // Words (KxWords.cpp)
    bool MatchesPattern(const wchar_t* pPattern, bool bCaseSensitive) const;
    KxString Tokenize(const wchar_t* pSeparators, int& nPos) const;
    void SplitIntoWords(KxStringArray& pieces, KxNumberArray<int>& kinds, bool bSkipWhiteSpace,
                        bool bWordCharacters) const;
    void SplitIntoWords(KxStringArray& pieces, bool bSkipWhiteSpace) const;
    KxString GetWordAt(int nIndex, int* pKind, int* pStart, bool bWordCharacters) const;

    // Escaping, quoting, hashing (KxStringQuoteHash.cpp)
    bool EscapeCharacters(const KxString& set, wchar_t chEscape);
    bool UnescapeCharacters(wchar_t chEscape);
    bool AddBackslashEscapes();
    bool IsEscapedAt(int nIndex, wchar_t chEscape) const;
    int FindUnescaped(wchar_t ch, wchar_t chEscape, int nStart) const;
    bool RemoveMarkerChar(wchar_t ch);
    KxString QuoteForShell() const;
    KxString ShellQuote() const { return QuoteForShell(); }
    bool KeepFirstLine();
    void StripNumbering(bool bLeading, bool bTrailing);
    void CleanSeparators();
    bool HasMixedCase() const;
    void ApplyTextServiceTransform();
    // Covers the whole length, zeros included. With bIgnoreCase it uses the same lower-case fold
    // as TextEqualsNoCase, so texts without inner zeros that are equal there have the same hash. A
    // table has to keep to one setting, as the two give different values for a text with capitals.
    uint64_t GetHash(bool bIgnoreCase) const;
    // Stops at the first zero. For a text without one, this is the lower half of what GetHash
    // returns.
    uint32_t GetHash32(bool bIgnoreCase) const;
    // For plain texts, with the same result as GetHash32 for the same characters. Null gives 0, as
    // an empty text does, so the two can stand for each other as keys.
    static uint32_t HashText(const wchar_t* pText, bool bIgnoreCase);
    static uint64_t HashText64(const wchar_t* pText, bool bIgnoreCase);
    bool ExpandDelimited(const KxString& open, const KxString& close, IKxStringExpandCallback* pCallback,
                         wchar_t chEscape, void* pUserData);

    // Assembly (KxStringJoin.cpp)
    static KxString Join(const wchar_t* pLeft, int nLeft, const wchar_t* pRight, int nRight);
    int DeleteSpan(int nIndex, int nCount);
    KxString SplitIntoTwoLines() const;
    void MoveGivenWordToEnd(const wchar_t* pWord);
    void MoveGivenWordToFront(const wchar_t* pWord);
    bool DebugOutput(bool bAppendNewline) const;
    bool ShowInMessageBox() const;

    // Titles and sentences (KxStringCapitalize.cpp)
    void Capitalize(int nMode);
    void TidyTitle(bool bTidyDashes, int nCapitalizeMode, bool bUnderscoresToBlanks, bool bTrimDashes, int nWordMove,
                   bool bEllipsis, bool bPlainQuotes);
    bool SplitIntoSentences(KxStringArray& sentences) const;
    void InsertBetweenSentences(int nEvery, const KxString& insert);

    // Matching against a pattern with typed variables (KxStringParser.h). Each of the variables wants a pointer to its
    // value, in the order of the pattern.
    template <class... Outputs>
    bool Scan(const KxString& pattern, bool bCaseSensitive, Outputs*... pOutputs) const;
    template <class... Outputs>
    bool ScanWithRest(const KxString& pattern, KxString& before, KxString& after, bool bCaseSensitive,
                      Outputs*... pOutputs) const;

private:
    // Takes the length as given and does not look for a terminator, so a piece out of the middle
    // of a longer text will do.
    KxString(const wchar_t* pText, size_t nLength) : m_pText(KxStringGlobals::GetInstance()->CopyText(pText, nLength))
    {
    }
    // Works from the address of the characters, so m_pText must point at the start of a text that
    // a manager made and nowhere else. The block it returns can be changed even through a const
    // string.
    KxStringData* GetData() const { return KxStringData::FromText(m_pText); }
    void ReplaceBlock(wchar_t* pNewText);
    // A source inside this string's own block is lost when the block changes: callers copy it first.
    bool OwnsText(const wchar_t* pText) const
    {
        // One unsigned comparison tests both ends, because an address before the block wraps round
        // to a huge number; so does null. With a capacity of 16 and characters of 4 bytes, offsets
        // 0 to 63 are inside. Integers are used since ordering pointers into unrelated blocks has
        // no defined result.
        return reinterpret_cast<uintptr_t>(pText) - reinterpret_cast<uintptr_t>(m_pText) <
               size_t(GetData()->m_nCapacity) * sizeof(wchar_t);
    }
    // A locked block does not count as shared, as LOCKED is not above 1. A caller that cares about
    // locks has to test for them as well.
    bool IsShared() const { return GetData()->GetReferenceCount() > 1; }
    // Whether so many characters fit into the block and no other string shares it.
    bool HasRoomFor(int nLength) const
    {
        // Exactly 1 leaves out shared and locked blocks alike. The capacity includes the
        // terminator, hence the strict comparison: a block of 16 has room for 15 characters but
        // not for 16.
        return GetData()->GetReferenceCount() == 1 && GetData()->m_nCapacity > nLength;
    }
    // Writes into the block without a check. The caller must have made sure that the block is not
    // shared and has a place behind the last character, by HasRoomFor or GrowTo.
    void SetLength(int nLength)
    {
        m_pText[nLength] = 0;
        GetData()->m_nLength = nLength;
    }
    static int RoundUpCapacity(int nChars);
    static KxString OfLength(int64_t nLength);   // for the caller to fill
    // Stops at the first zero, so for a KxString with zeros inside it can be less than GetLength.
    static int LengthOf(const wchar_t* pText) { return pText ? int(wcslen(pText)) : 0; }
    // Takes 64 bits so that the sum of two lengths can be tested before it is cut to an int.
    // GetBuffer passes its count as unsigned: 2147483647 + 2147483647 wraps to -2 as an int,
    // arrives as 4294967294 and is refused.
    static int CheckLength(int64_t nLength);   // throws std::bad_alloc for more than a string can hold
    static bool EqualChars(const wchar_t* pText1, const wchar_t* pText2, int nCount, bool bCaseSensitive);
    bool MatchesAt(int nIndex, const wchar_t* pText, int nCount, bool bCaseSensitive) const;
    int FindChars(const wchar_t* pText, int nCount, int nStart) const;
    // Nested in the class, which gives it access to the private members.
    class CReplacer;
    int FindText(const wchar_t* pText, int nStart, bool bCaseSensitive) const;
    // Makes the text this string's own, with room for so many characters, and returns it. A positive step sets the
    // growth.
    wchar_t* GrowTo(int nLength, int nGrowBy)
    {
        // The length in the block is not touched here: the caller writes the characters and then
        // calls SetLength.
        if (!HasRoomFor(nLength))
            Grow(nLength, nGrowBy);
        // Read after Grow, which may have moved the text. Pointers into the old block must not be
        // used from here on, which is why a source that OwnsText recognizes has to be copied
        // beforehand.
        return m_pText;
    }
    void Grow(int nLength, int nGrowBy);
    void Splice(int nIndex, int nRemove, const wchar_t* pText, int nCount);

    // An empty string points at the nil text or at a block of its own with length 0, so GetData
    // and the terminator can be relied on without a test.
    wchar_t* m_pText;   // never null
};
// Holds the class to its one pointer. Another field or a virtual method would fail here; what else
// a string needs to know belongs in KxStringData.
static_assert(sizeof(KxString) == sizeof(wchar_t*));

// Exact comparison; a null text equals an empty one.
bool TextEquals(const wchar_t* pText1, const wchar_t* pText2);
// Comparison by the lower-case fold of each character; a null text equals an empty one.
bool TextEqualsNoCase(const wchar_t* pText1, const wchar_t* pText2);

inline bool operator==(const KxString& a, const KxString& b)
{
    // Copies that share a block are equal at once, and different lengths settle it without a look
    // at the characters. wmemcmp does not stop at a zero, so texts that differ behind one are
    // unequal here, though TextEquals takes them for equal.
    return a.GetText() == b.GetText() ||
           (a.GetLength() == b.GetLength() && wmemcmp(a.GetText(), b.GetText(), size_t(a.GetLength())) == 0);
}
// Without this overload, comparing with a literal would be ambiguous: the string converts to a
// pointer and the literal to a string. Here the text ends at its first zero, and null equals an
// empty string.
inline bool operator==(const KxString& a, const wchar_t* pText)
{
    return TextEquals(a, pText);
}

inline KxString operator+(const KxString& a, const KxString& b)
{
    return KxString::Join(a, a.GetLength(), b, b.GetLength());
}
inline KxString operator+(const KxString& a, const wchar_t* pText)
{
    // With nothing to add, the result is a plain copy of the string, which can share its block
    // instead of building a new text.
    return pText && *pText ? KxString::Join(a, a.GetLength(), pText, int(wcslen(pText))) : a;
}
inline KxString operator+(const KxString& a, wchar_t ch)
{
    // A zero adds nothing, unlike in AppendChar, which stores it.
    return ch ? KxString::Join(a, a.GetLength(), &ch, 1) : a;
}
inline KxString operator+(wchar_t ch, const KxString& a)
{
    return KxString::Join(&ch, 1, a, a.GetLength());
}
// Without these, s + 65 would pick the overload for characters and append an 'A'. A narrow 'x' is
// promoted to int and is refused too: write L'x'.
KxString operator+(const KxString&, int) = delete;   // a number is not a character
KxString operator+(int, const KxString&) = delete;
void operator<=>(const KxString&, const KxString&) = delete;   // would compare addresses: ask Compare

// Keeps the pointer and not the characters, so the string must live and stay unchanged for as long
// as the argument is used. Only the address is passed on, so the length has to be found from the
// terminator.
inline KxFormatArg::KxFormatArg(const KxString& str) : m_nKind(WIDE), m_pWide(str.GetText()) {}

// A new string formatted from up to 4 arguments; always formats, also without any.
KxString FormatString(const wchar_t* pFormat, const KxFormatArg& arg1 = {}, const KxFormatArg& arg2 = {},
                      const KxFormatArg& arg3 = {}, const KxFormatArg& arg4 = {});

inline KxString::KxString(const KxString& src)
{
    // The manager that new blocks of this copy come from. It is compared with the source's,
    // because a block is shared only between strings of the same manager.
    KxStringGlobals* pManager = KxStringGlobals::GetInstance();
    KxStringData* pData = src.GetData();
    // An empty source may still hold a large block from earlier use. Taking the nil text avoids
    // keeping that block alive, and it works for a locked source as well.
    if (pData->m_nLength == 0)
        m_pText = pManager->GetNilString();
    else if (pData->GetReferenceCount() == KxStringData::LOCKED || pData->m_pManager != pManager)
        m_pText = pManager->CreateString(src.m_pText, pData->m_nLength, -1, false, false, true);
    else
    {
        // The source holds its own reference during the copy, so the block cannot go before this
        // one is counted. From here on neither string may write in place until the other has let
        // go.
        pData->AddReference();
        m_pText = src.m_pText;
    }
}
