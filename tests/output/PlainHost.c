/*
 * Plays data through an output in plain C, calling the functions of its table by slot number
 * instead of through a class. PlayFromPlainHost fetches the output, asks for its name, opens it
 * with a format record built by offset, and writes until the source is empty. Source and Text work
 * the other way round: the library calls them through tables made here. A slot, offset or
 * signature that moves in the interface therefore shows up as a failed check.
 */
#include "tests/output/PlainHost.h"

#include <dlfcn.h>
#include <stdint.h>
#include <string.h>
#include <wchar.h>

// An object of another library: its first word is the table of its functions.
#define CALL(object, slot, result, ...) ((result(*)(void*, ##__VA_ARGS__))(*(void***)(object))[slot])
// Returns from the function that uses it, which must answer with a const char*. The text is a
// literal, so nobody has to free it.
#define CHECK(condition)                                                                                               \
    if (!(condition))                                                                                                  \
    return #condition

// The table pointer must stay the first member, since callers find the functions through the first
// word.
struct Source
{
    void** ppTable;
    const unsigned char* pData;
    int nBytes;
    int nFormat;
};

static int Read(struct Source* pSource, void* pBuffer, int nBytes, int nFormat, int nOne)
{
    const int nRead = nBytes < pSource->nBytes ? nBytes : pSource->nBytes;
    memcpy(pBuffer, pSource->pData, nRead);
    pSource->pData += nRead;
    pSource->nBytes -= nRead;
    // Remembers the format only when the last argument arrived as 1, so the check at the end
    // covers both arguments.
    pSource->nFormat = nOne == 1 ? nFormat : 0;
    return nRead;
}

struct Text
{
    void** ppTable;
    wchar_t szText[64];
};

static void SetText(struct Text* pText, const wchar_t* pValue, int nLength)
{
    // A negative length means the whole text. At most 63 characters are then copied, and the last
    // of the 64 stays zero.
    wcsncpy(pText->szText, pValue, nLength < 0 ? 63 : nLength);
}

static void Put(unsigned char* pRecord, int nOffset, uint32_t nValue, int nBytes)
{
    // Takes the low bytes of the value, which come first in memory on a little-endian machine.
    memcpy(pRecord + nOffset, &nValue, nBytes);
}

const char* PlayFromPlainHost(void* pLibrary, int nOutput, const unsigned char* pData, int nBytes)
{
    int (*pGetOutput)(int, void**) = (int (*)(int, void**))dlsym(pLibrary, "GetOutputPlugin");
    // Starts as something other than null, so that the next check proves the failed call cleared
    // it.
    void* pOutput = &pOutput;
    CHECK(pGetOutput(8, &pOutput) == -1 && !pOutput);
    CHECK(pGetOutput(nOutput, &pOutput) == 0 && pOutput);

    void* apTextTable[5] = {0, (void*)SetText, 0, 0, 0};
    struct Text name = {apTextTable, L""};
    CHECK(CALL(pOutput, 6, int, int, void*)(pOutput, 0, &name) == 0);
    CHECK(wcscmp(name.szText, nOutput == 9 ? L"ALSA" : L"Null Output") == 0);
    CHECK(CALL(pOutput, 7, int, int, const wchar_t*)(pOutput, 5, NULL) == 0);

    // 16 bits, 44100 Hz, stereo
    unsigned char play[2860] = {0}, stream[2860];
    Put(play, 0, 1, 2);
    Put(play, 2, 2, 2);
    Put(play, 4, 44100, 4);
    // These must agree with the other fields: 2 channels of 2 bytes make 4 per frame, and 44100 of
    // those make 176400 per second.
    Put(play, 8, 176400, 4);
    Put(play, 12, 4, 2);
    Put(play, 14, 16, 2);
    memcpy(stream, play, sizeof play);
    CHECK(CALL(pOutput, 2, int, void*, const void*)(pOutput, play, stream) == 0);

    void* apSourceTable[1] = {(void*)Read};
    struct Source source = {apSourceTable, pData, nBytes, 0};
    int nPlayed = 0;
    // A small source may be empty before anything counts as played, so the loop also waits for the
    // first played bytes.
    while (source.nBytes > 0 || nPlayed == 0)
    {
        CALL(pOutput, 4, int, void*)(pOutput, &source);
        nPlayed += CALL(pOutput, 3, int)(pOutput);
        CHECK(CALL(pOutput, 5, int)(pOutput) > 0);
    }
    CHECK(nPlayed <= nBytes);
    CHECK(source.nFormat == (nOutput == 9 ? 16 : -1));
    CHECK(CALL(pOutput, 8, int, int, intptr_t)(pOutput, 5, 0) == -1);
    CALL(pOutput, 1, void)(pOutput);
    return 0;
}
