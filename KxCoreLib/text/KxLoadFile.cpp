#include "KxCoreLib/formats/CFileLoader.h"

bool KxString::LoadFromFile(const wchar_t* pName, unsigned nEncoding, bool bDropZeros, int64_t nOffset,
                            KxStringArray* pRequestItems)
{
    if (!pName || !*pName)
    {
        Empty();
        return true;
    }
    CFileLoader loader;
    loader.SetStartOffset(nOffset);
    if (pRequestItems)
        loader.SetRequest(pRequestItems, nullptr, 0, false);
    const KxFilename file = KxFilename::FromPath(pName);   // a name may end like one with a track number
    return loader.LoadToString(file.GetFileExists(false) ? file : KxFilename(pName), *this, nEncoding, bDropZeros);
}

bool KxBuffer::Load(const KxFilename& name, int64_t nMaxBytes, bool bAlwaysUseReader)
{
    CFileLoader loader;
    loader.SetAlwaysUseReader(bAlwaysUseReader);
    loader.SetMaximumSize(nMaxBytes, false);
    return loader.LoadToBuffer(name, *this);
}
