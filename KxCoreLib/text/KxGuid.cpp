/*
 * Makes random GUIDs and converts them to and from text. The text form shows the first three
 * fields as numbers, highest digit first, and Data4 byte by byte, so it does not depend on the
 * machine's byte order, whereas the plain hex form does. Text that cannot be read ends as a GUID
 * of zeros.
 */
#include "KxCoreLib/text/KxGuid.h"

#include "KxCoreLib/text/KxDigits.h"

#include <cstring>
#include <uuid.h>

namespace
{

// The digits of "8-4-4-4-12" as bytes in the order of the text; false for any other text.
bool ReadBytes(const wchar_t* pText, uint8_t* pBytes)
{
    for (int nByte = 0; nByte < 16; nByte++)
    {
        // Dashes stand before bytes 4, 6, 8 and 10, that is after 8, 12, 16 and 20 digits.
        const bool bNewGroup = nByte == 4 || nByte == 6 || nByte == 8 || nByte == 10;
        if (bNewGroup && *pText++ != '-')
            return false;
        const unsigned nHigh = HexDigitValue(unsigned(*pText));
        // The second character is read only after a valid first one, so a text that ends early is
        // not overrun. A bad first digit is passed on to the one test below.
        const unsigned nLow = nHigh < 16 ? HexDigitValue(unsigned(pText[1])) : nHigh;
        if (nLow > 15)
            return false;
        pBytes[nByte] = uint8_t(nHigh << 4 | nLow);
        pText += 2;
    }
    return true;
}

}   // namespace

void CreateGUID(GUID& guid)
{
    uuid_t aBytes;
    uuid_generate_random(aBytes);
    memcpy(&guid, aBytes, sizeof(guid));
}

KxString GUIDToString(const GUID& guid)
{
    const uint8_t* pEnd = guid.Data4;
    uint64_t nLast = 0;
    // Joins the last six bytes into one 48-bit number: 03 04 05 06 07 08 becomes 0x030405060708,
    // written with 12 digits.
    for (int n = 2; n < 8; n++)
        nLast = nLast << 8 | pEnd[n];
    const struct
    {
        uint64_t nValue;
        int nDigits;
        wchar_t chAfter;
    } aGroups[] = {{guid.Data1, 8, '-'},
                   {guid.Data2, 4, '-'},
                   {guid.Data3, 4, '-'},
                   {uint64_t(pEnd[0]) << 8 | pEnd[1], 4, '-'},
                   {nLast, 12, '}'}};

    constexpr int SIZE = 46;   // the text and the room that the last number asks for
    KxString text;
    wchar_t* pText = text.GetNewBuffer(SIZE);
    int nPosition = 0;
    pText[nPosition++] = '{';
    for (const auto& group : aGroups)
    {
        // Writes at nPosition and moves it on. The last number starts at 25, which leaves it 21 of
        // the 46 characters.
        KxString::FormatUnsignedToBuffer(pText, SIZE, &nPosition, group.nValue, group.nDigits, 16, 0);
        pText[nPosition++] = group.chAfter;
    }
    text.ReleaseBuffer(nPosition);
    return text;
}

KxString GUIDToHex(const GUID& guid)
{
    KxString text;
    text.SetHexFromBytes(reinterpret_cast<const uint8_t*>(&guid), sizeof(guid));
    return text;
}

void StringToGUID(GUID& guid, const KxString& text)
{
    const int nLength = text.GetLength();
    // The length is tested first, so index 37 is read only when it exists.
    const bool bBraces = nLength == 38 && text[0] == '{' && text[37] == '}';
    uint8_t aBytes[16];
    // Cleared before parsing, so each early return leaves zeros and never half a GUID.
    guid = {};
    if ((!bBraces && nLength != 36) || !ReadBytes(text.GetText() + bBraces, aBytes))
        return;
    guid.Data1 = uint32_t(aBytes[0]) << 24 | uint32_t(aBytes[1]) << 16 | uint32_t(aBytes[2]) << 8 | aBytes[3];
    guid.Data2 = uint16_t(aBytes[4] << 8 | aBytes[5]);
    guid.Data3 = uint16_t(aBytes[6] << 8 | aBytes[7]);
    memcpy(guid.Data4, aBytes + 8, 8);
}

void KxString::SetGUID(const GUID* pGuid)
{
    // A null pointer asks for a new random GUID.
    GUID guid;
    if (pGuid)
        guid = *pGuid;
    else
        CreateGUID(guid);
    *this = GUIDToString(guid);
}

GUID KxString::ToGUID() const
{
    GUID guid;
    StringToGUID(guid, *this);
    return guid;
}
