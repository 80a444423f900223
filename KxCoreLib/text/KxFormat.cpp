/*
 * Expands a '%' format into a KxString in one walk from left to right. Plain text is copied, then
 * the options after each '%' are read and the conversion letter picks the routine that takes the
 * next argument and appends its text. Arguments carry their kind, so a missing or mismatched one
 * is written as zero or as nothing. The KxString methods pack their arguments into an array of
 * pointers and end in FormatArgsToString, directly or through FormatArgs and AppendFormatArgs.
 */
#include "KxCoreLib/text/KxFormat.h"

#include <algorithm>
#include <climits>
#include <cwchar>
#include <utility>

namespace
{

constexpr int NUMBER_ROOM = 32;   // a number never takes more characters

// Walks a format and appends what it describes to the output.
class Formatter
{
public:
    Formatter(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount, KxString& output)
        : m_pNext(pFormat), m_ppArgs(ppArgs), m_nArgs(nCount), m_output(output)
    {
    }

    void Run()
    {
        // Reserves room once for the usual case, then sets the length back so that the text so far
        // stays as it is. With 100 characters present and a format of 20, it asks for 184.
        const int nLength = m_output.GetLength();
        constexpr int USUAL_GROWTH = 64;
        m_output.GetBuffer(nLength + int(wcslen(m_pNext)) + USUAL_GROWTH);
        m_output.ReleaseBuffer(nLength);
        while (*m_pNext)
        {
            // wcschrnul gives the terminator when no '%' is left, so the last stretch of plain
            // text is appended before the return.
            const wchar_t* pPercent = wcschrnul(m_pNext, '%');
            Append(m_pNext, int(pPercent - m_pNext));
            if (!*pPercent)
                return;
            m_pNext = pPercent + 1;
            ReadOptions();
            // A format that ends within a conversion, such as "50%" or "%5", writes nothing for
            // that conversion.
            if (!*m_pNext)
                return;
            // The pointer moves past the letter first, because ConvertLong and ConvertInt64 read
            // on from there.
            Convert(*m_pNext++);
        }
    }

private:
    // "% 5.2f" gives blanks, width 5 and precision 2. A '.' without digits means precision 0, no
    // '.' leaves it at -1. A zero before the width is just a digit of it, so "%05d" and "%5d" are
    // the same.
    void ReadOptions()
    {
        m_bBlanks = *m_pNext == ' ';
        m_pNext += m_bBlanks;
        m_nWidth = ReadNumber(-1);
        m_nPrecision = -1;
        if (*m_pNext != '.')
            return;
        m_pNext++;
        m_nPrecision = ReadNumber(0);
    }

    int ReadNumber(int nWithoutDigits)
    {
        if (*m_pNext < '0' || *m_pNext > '9')
            return nWithoutDigits;
        int64_t nValue = 0;
        // Clamping after each digit keeps the value at INT_MAX or below, so the next step cannot
        // overflow 64 bits however many digits follow.
        for (; *m_pNext >= '0' && *m_pNext <= '9'; m_pNext++)
            nValue = std::min<int64_t>(nValue * 10 + (*m_pNext - '0'), INT_MAX);
        return int(nValue);
    }

    void Convert(wchar_t chConversion)
    {
        switch (chConversion)
        {
        case 'd':
        case 'i':
            return AppendSigned();
        case 'u':
            return AppendUnsigned(TakeInteger(), 10, GetMinDigits(), 0);
        case 'x':
            return AppendHex(GetMinDigits(), KxString::LOWER_CASE_DIGITS);
        case 'X':
            return AppendHex(GetMinDigits(), 0);
        case 'h':
            return AppendHex(std::max(m_nWidth, 8), KxString::HEX_PREFIX);
        case 'p':
            return AppendUnsigned(TakeInteger(), 16, std::max(m_nWidth, 16), 0);
        case 'f':
            return AppendDouble();
        case 'c':
            return AppendCharacter();
        case 's':
        case 'S':
            return AppendText();
        case 'l':
            return ConvertLong();
        case 'I':
            return ConvertInt64();
        default:
            // An unknown letter stands for itself and uses up no argument, which is also how "%%"
            // becomes '%'.
            return Append(&chConversion, 1);
        }
    }

    void ConvertLong()
    {
        const wchar_t ch = *m_pNext;
        // The terminator must not be skipped, or the loop in Run would read past the end of the
        // format.
        if (ch)
            m_pNext++;
        // The 'l' changes nothing, since integers are taken as 64 bits anyway. Before any other
        // letter both characters are written as text.
        if (ch == 'd' || ch == 's' || ch == 'u' || ch == 'x')
            return Convert(ch);
        const wchar_t aText[] = {'l', ch};
        Append(aText, ch ? 2 : 1);
    }

    void ConvertInt64()
    {
        // When neither "64d" nor "64u" follows, only the 'I' is written and Run copies what comes
        // after it as plain text.
        if (wcsncmp(m_pNext, L"64d", 3) != 0 && wcsncmp(m_pNext, L"64u", 3) != 0)
            return Append(L"I", 1);
        m_pNext += 3;
        Convert(m_pNext[-1]);
    }

    const KxFormatArg& TakeArg()
    {
        static constexpr KxFormatArg MISSING;
        const int nArg = m_nNextArg++;
        return nArg < m_nArgs && m_ppArgs[nArg] ? *m_ppArgs[nArg] : MISSING;
    }

    int64_t TakeInteger()
    {
        const KxFormatArg& arg = TakeArg();
        // An argument of another kind counts as 0 but is used up, so later conversions still meet
        // their own arguments.
        return arg.m_nKind == KxFormatArg::INTEGER ? arg.m_nInteger : 0;
    }

    // The width wins over the precision: "%8.3d" asks for 8 digits. The result is -1 when neither
    // is given.
    int GetMinDigits() const { return m_nWidth >= 0 ? m_nWidth : m_nPrecision; }
    unsigned GetPadding() const { return m_bBlanks ? unsigned(KxString::BLANKS_FOR_ZEROS) : 0; }

    void Append(const wchar_t* pText, int nCount)
    {
        if (nCount > 0)
            m_output.Append(pText, nCount);
    }

    void AppendSigned()
    {
        // The number is written straight into the string's own buffer behind the present text;
        // nWritten counts from there, so the new length is the sum of both.
        const int nLength = m_output.GetLength();
        int nWritten = 0;
        KxString::FormatIntegerToBuffer(m_output.GetBuffer(nLength + NUMBER_ROOM) + nLength, NUMBER_ROOM, &nWritten,
                                        TakeInteger(), GetMinDigits(), 10, GetPadding());
        m_output.ReleaseBuffer(nLength + nWritten);
    }

    void AppendUnsigned(int64_t nValue, int nBase, int nMinDigits, unsigned nFlags)
    {
        const int nLength = m_output.GetLength();
        int nWritten = 0;
        KxString::FormatUnsignedToBuffer(m_output.GetBuffer(nLength + NUMBER_ROOM) + nLength, NUMBER_ROOM, &nWritten,
                                         uint64_t(nValue), nMinDigits, nBase, nFlags | GetPadding());
        m_output.ReleaseBuffer(nLength + nWritten);
    }

    // A negative value that was 32 bits wide before it became an argument is written with 32 bits.
    void AppendHex(int nMinDigits, unsigned nFlags)
    {
        int64_t nValue = TakeInteger();
        // The shift gives -1 just for values from -2^32 to -1. So -1 is cut to FFFFFFFF for "%X",
        // while "%16X" asks for more than 8 digits and keeps all 64 bits.
        if (nValue >> 32 == -1 && GetMinDigits() <= 8)
            nValue = uint32_t(nValue);
        AppendUnsigned(nValue, 16, nMinDigits, nFlags);
    }

    void AppendDouble()
    {
        const KxFormatArg& arg = TakeArg();
        const double dValue = arg.m_nKind == KxFormatArg::DOUBLE ? arg.m_fDouble : 0.0;
        wchar_t aText[KxString::DOUBLE_SIZE];
        // A precision of -1 turns into a huge unsigned number, so the flag after it tells whether
        // one was given.
        Append(aText,
               KxString::FormatDoubleToBuffer(aText, unsigned(m_nPrecision), m_nPrecision >= 0, m_nWidth, 0, dValue));
    }

    void AppendCharacter()
    {
        const int64_t nValue = TakeInteger();
        const wchar_t ch = wchar_t(nValue);
        // Zero, negative codes and those above 0xFFFF append nothing; a zero would put a
        // terminator in the middle of the text.
        Append(&ch, nValue >= 1 && nValue <= 0xFFFF ? 1 : 0);
    }

    void AppendText()
    {
        const KxFormatArg& arg = TakeArg();
        // For text the width is an upper limit, not a padding: "%3s" writes "hel" for "hello".
        const int nMaximum = m_nWidth >= 0 ? m_nWidth : INT_MAX;
        if (arg.m_nKind == KxFormatArg::STRING)
            return Append(*arg.m_pString, std::min(arg.m_pString->GetLength(), nMaximum));
        if (arg.m_nKind != KxFormatArg::WIDE && arg.m_nKind != KxFormatArg::UTF8)
            return;
        if (!arg.m_pWide)
            return Append(L"(null)", 6);
        // wcsnlen looks at no more than nMaximum characters, so with a width that covers it the
        // text needs no terminator.
        if (arg.m_nKind == KxFormatArg::WIDE)
            return Append(arg.m_pWide, int(wcsnlen(arg.m_pWide, size_t(nMaximum))));
        KxString text;
        text.SetUTF8WithLength(arg.m_pUtf8, nMaximum);
        Append(text, text.GetLength());
    }

    const wchar_t* m_pNext;
    const KxFormatArg* const* m_ppArgs;
    int m_nArgs;
    int m_nNextArg = 0;
    KxString& m_output;

    // The options of the conversion being written; -1: not given.
    bool m_bBlanks = false;
    int m_nWidth = -1;
    int m_nPrecision = -1;
};

}   // namespace

// A null format leaves the output as it was. The output must not be among the arguments, since it
// grows while they are being read.
void FormatArgsToString(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount, KxString* pOutput)
{
    if (pFormat)
        Formatter(pFormat, ppArgs, nCount, *pOutput).Run();
}

void KxString::FormatArgs(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount)
{
    // Without an argument array the format is taken literally and its percent signs stay.
    if (!ppArgs)
        return Set(pFormat);
    KxString text;   // an argument may be this string
    FormatArgsToString(pFormat, ppArgs, nCount, &text);
    *this = std::move(text);
}

void KxString::Format(const wchar_t* pFormat, const KxFormatArg& arg1, const KxFormatArg& arg2, const KxFormatArg& arg3,
                      const KxFormatArg& arg4)
{
    // The array only points at the caller's arguments, which outlive this call. A fifth conversion
    // finds no argument.
    const KxFormatArg* const apArgs[] = {&arg1, &arg2, &arg3, &arg4};
    FormatArgs(pFormat, apArgs, 4);
}

void KxString::AppendFormatArgs(const wchar_t* pFormat, const KxFormatArg* const* ppArgs, int nCount)
{
    KxString text;   // an argument may be this string
    if (ppArgs)
        FormatArgsToString(pFormat, ppArgs, nCount, &text);
    else
        text.Set(pFormat);
    Append(text, text.GetLength());
}

void KxString::AppendFormat(const wchar_t* pFormat, const KxFormatArg& arg1, const KxFormatArg& arg2,
                            const KxFormatArg& arg3, const KxFormatArg& arg4)
{
    const KxFormatArg* const apArgs[] = {&arg1, &arg2, &arg3, &arg4};
    AppendFormatArgs(pFormat, apArgs, 4);
}

KxString FormatString(const wchar_t* pFormat, const KxFormatArg& arg1, const KxFormatArg& arg2, const KxFormatArg& arg3,
                      const KxFormatArg& arg4)
{
    const KxFormatArg* const apArgs[] = {&arg1, &arg2, &arg3, &arg4};
    KxString text;
    FormatArgsToString(pFormat, apArgs, 4, &text);
    return text;
}

void KxString::FormatHex(uint32_t nValue, bool bPrefix)
{
    Format(bPrefix ? L"0x%X" : L"%X", nValue);
}

void KxString::FormatPointer(const void* pValue)
{
    Format(L"%p", pValue);
}

void KxString::SetDottedQuad(uint32_t nValue)
{
    Format(L"%d.%d.%d.%d", nValue >> 24, nValue >> 16 & 0xFF, nValue >> 8 & 0xFF, nValue & 0xFF);
}
