/*
 * Fills strings and buffers from files through a CFileLoader made for the one call, whose options
 * are set before it loads.
 */
#include "KxCoreLib/formats/CFileLoader.h"

bool KxString::LoadFromFile(const wchar_t* pName, unsigned nEncoding, bool bDropZeros, int64_t nOffset,
                            KxStringArray* pRequestItems)
{
    // No name is not an error: the string is emptied and the call succeeds without a loader.
    if (!pName || !*pName)
    {
        Empty();
        return true;
    }
    CFileLoader loader;
    loader.SetStartOffset(nOffset);
    if (pRequestItems)
        loader.SetRequest(pRequestItems, nullptr, 0, false);
    return loader.LoadToString(KxFilename::Find(pName), *this, nEncoding, bDropZeros);
}

bool KxBuffer::Load(const KxFilename& name, int64_t nMaxBytes, bool bAlwaysUseReader)
{
    CFileLoader loader;
    loader.SetAlwaysUseReader(bAlwaysUseReader);
    loader.SetMaximumSize(nMaxBytes, false);
    return loader.LoadToBuffer(name, *this);
}
