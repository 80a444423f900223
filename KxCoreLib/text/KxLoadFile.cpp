#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/IKxReader.h"

#include <algorithm>
#include <cstdint>
#include <memory>

namespace
{

// Reads up to the limit; false when less came than the resource said it has.
bool ReadUpTo(IKxReader& reader, int64_t nLimit, KxBuffer& out)
{
    constexpr int STEP = 65536;
    const int64_t nLength = reader.GetLength();   // negative when a server does not tell
    if (nLength >= 0)
        nLimit = std::min(nLimit, std::max<int64_t>(nLength - reader.GetPosition(), 0));
    while (out.GetSize() < nLimit)
    {
        const int nStep = int(std::min<int64_t>(nLimit - out.GetSize(), STEP));
        uint8_t* pStep = out.Extend(nStep, false, out.GetSize(), true);
        const int nRead = pStep ? std::max(reader.Read(pStep, nStep), 0) : 0;
        out.RemoveTail(pStep ? nStep - nRead : 0);
        if (nRead == 0)
            return nLength < 0 && !out.IsEmpty();
    }
    return true;
}

bool LoadBytes(const KxFilename& name, int64_t nOffset, int64_t nMaxBytes, const KxStringArray* pItems, KxBuffer& out)
{
    out.Empty();
    const std::unique_ptr<IKxReader> pReader(CreateGenericReader(name.GetXMLFN(false)));
    if (!pReader)
        return false;
    if (pItems && !pItems->IsEmpty())
        pReader->SetRequestItems(pItems->Join(L"|"));
    if (pReader->Open() && (nOffset < 1 || pReader->Seek(nOffset, 0) >= 0) &&
        ReadUpTo(*pReader, nMaxBytes < 1 ? INT64_MAX : nMaxBytes, out))
        return true;
    out.Empty();
    return false;
}

}   // namespace

bool KxBuffer::Load(const KxFilename& name, int64_t nMaxBytes, bool)
{
    return LoadBytes(name, 0, nMaxBytes, nullptr, *this);
}

bool KxString::LoadFromFile(const wchar_t* pName, unsigned nEncoding, bool bDropZeros, int64_t nOffset,
                            KxStringArray* pRequestItems)
{
    const KxString name(pName);   // which may be this string
    Empty();
    if (name.IsEmpty())
        return true;
    KxBuffer bytes;
    return LoadBytes(name, nOffset, -1, pRequestItems, bytes) && SetFromBuffer(bytes, nEncoding, bDropZeros);
}
