#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxByteText.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <algorithm>
#include <memory>

namespace
{

// A new file, or an existing one cut to length 0, with the folders on the way to it.
class NewFile : public KxFile
{
public:
    explicit NewFile(const KxFilename& name) : KxFile(name, WRITE, SHARE_READ | SHARE_WRITE, CREATE_ALWAYS)
    {
        KxString folder = name.GetPath();
        if (KxFileSystem::MakeDirectoryTree(folder, false))
            Open();
    }
};

bool CanWriteText(unsigned nEncoding)
{
    return nEncoding >= TEXT_LATIN1 && nEncoding <= TEXT_UTF8_MARK;
}

bool WriteUTF16(KxFile& file, const KxString& text)
{
    int64_t nUnits;
    const std::unique_ptr<uint16_t[]> pUnits(WideToUTF16Alloc(text, text.GetLength(), &nUnits));
    return file.Write(pUnits.get(), nUnits * int64_t(sizeof(uint16_t)));
}

}   // namespace

bool KxString::SaveToFile(const KxString& fileName, unsigned nEncoding) const
{
    if (!CanWriteText(nEncoding))
        return false;
    KxString name(fileName);
    KxFileSystem::CleanFilename(name, true, '_', true, true);
    NewFile file(name);
    if (!file.IsOpen())
        return false;
    switch (nEncoding)
    {
    case TEXT_LATIN1:
        return file.WriteTextNarrow(*this);
    case TEXT_UTF8_MARK:
        return file.Write("\xEF\xBB\xBF", 3) && file.WriteTextUTF8(*this);
    case TEXT_UTF16:
        return file.Write("\xFF\xFE", 2) && WriteUTF16(file, *this);
    case TEXT_UTF16_PLAIN:
        return WriteUTF16(file, *this);
    default:
        return file.WriteTextUTF8(*this);
    }
}

bool KxBuffer::SaveDataToFile(const KxFilename& name, const void* pData, int64_t nBytes)
{
    NewFile file(name);
    if (!file.IsOpen() || !pData || nBytes < 1 || !file.Write(pData, nBytes))
        return false;
    file.Flush();
    return true;
}

bool KxBuffer::SaveToFile(const KxFilename& name, int nCount) const
{
    return SaveDataToFile(name, GetData(), std::min<int64_t>(nCount, m_nSize));
}
