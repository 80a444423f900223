#pragma once

#include "KxCoreLib/text/KxString.h"

#include <cstddef>

// Conversions on plain arrays. 8-bit text is Latin-1: a byte's value is its code point. Every result made with new[]
// belongs to the caller, who frees it with delete[]; a null text gives null.
char* WideToLatin1(const wchar_t* pText);
wchar_t* Latin1ToWide(const char* pText);
char* WideToNarrow(const wchar_t* pText, unsigned nCodePage);
wchar_t* NarrowToWide(const char* pText);

// Bytes of the sequence that starts here: 1 to 4, or nInvalid.
int UTF8SequenceLength(const char* pText, int nInvalid);
int UTF8CharacterCount(const char* pText);
int UTF8ToWideLength(const char* pText, int nBytes);
int64_t WideToUTF8Length(const wchar_t* pText, bool bCountTerminator, int nLength);
void WideToUTF8(const wchar_t* pText, char* pOut, bool bAppendTerminator, int nLength);
char* WideToUTF8Alloc(const wchar_t* pText, int nLength);
char* NarrowToUTF8Alloc(const char* pText);
void UTF8ToWide(const char* pText, wchar_t* pOut, bool bAppendTerminator);
wchar_t* UTF8ToWideAlloc(const char* pText);
char* UTF8ToNarrowAlloc(const char* pText);
void UTF8ToWideWithLength(const char* pText, int nBytes, wchar_t* pOut, bool bAppendTerminator);

// Characters above 0xFFFF become pairs. The count of units leaves out the terminator.
uint16_t* WideToUTF16Alloc(const wchar_t* pText, int nLength, int64_t* pUnits = nullptr);
// Joins pairs in place, leaves lone halves as they are and returns the new length. Writes no terminator.
int JoinSurrogates(wchar_t* pText, int nLength);

// Owns one converted copy of a string's text for as long as a call needs it.
template <class CHAR>
class KxConvertedText
{
public:
    KxConvertedText(const KxConvertedText&) = delete;
    KxConvertedText& operator=(const KxConvertedText&) = delete;
    operator const CHAR*() const { return m_pText; }
    const CHAR* GetText() const { return m_pText; }

protected:
    explicit KxConvertedText(CHAR* pText) : m_pText(pText) {}
    ~KxConvertedText() { delete[] m_pText; }

private:
    CHAR* m_pText;
};

class KxStringUTF8 : public KxConvertedText<char>
{
public:
    explicit KxStringUTF8(const KxString& text) : KxConvertedText(WideToUTF8Alloc(text, text.GetLength())) {}
};

class KxStringNarrow : public KxConvertedText<char>
{
public:
    KxStringNarrow(const KxString& text, unsigned nCodePage) : KxConvertedText(WideToNarrow(text, nCodePage)) {}
};

class KxStringWideCopy : public KxConvertedText<wchar_t>
{
public:
    explicit KxStringWideCopy(const KxString& text) : KxConvertedText(text.CopyToNewArray()) {}
};

class KxStringUTF16 : public KxConvertedText<uint16_t>
{
public:
    explicit KxStringUTF16(const KxString& text);
};
