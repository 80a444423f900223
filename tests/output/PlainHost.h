#pragma once

#ifdef __cplusplus
extern "C"
{
#endif

    // Plays the data through the output of that id, as a player does that knows the interface by number only. Returns
    // the text of the check that failed, or null.
    const char* PlayFromPlainHost(void* pLibrary, int nOutput, const unsigned char* pData, int nBytes);

#ifdef __cplusplus
}
#endif
