#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/files/KxStagedFile.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxByteText.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <algorithm>
#include <memory>

namespace
{

// Makes the folders on the way. An existing file keeps its content until all of the new one is written.
template <class WRITE>
bool Save(const KxFilename& name, WRITE write)
{
    const KxString path = name.GetLocalPath();
    KxString folder = path.Left(path.ReverseFindChar(L'/') + 1);
    if (!folder.IsEmpty() && !KxFileSystem::MakeDirectoryTree(folder, false))
        return false;
    KxStagedFile newFile(KxNativePath(path).GetBytes());
    KxFile file(newFile.GetFilename(), KxFile::WRITE, KxFile::SHARE_READ | KxFile::SHARE_WRITE, KxFile::CREATE_ALWAYS);
    return newFile.IsValid() && file.Open() && write(file) && newFile.TakeTargetName();
}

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
    return Save(name,
                [this, nEncoding](KxFile& file)
                {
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
                });
}

bool KxBuffer::SaveDataToFile(const KxFilename& name, const void* pData, int64_t nBytes)
{
    const bool bEmpty = !pData || nBytes < 1;   // empties the file
    const auto write = [&](KxFile& file)
    {
        const bool bWritten = bEmpty || file.Write(pData, nBytes);
        file.Flush();
        return bWritten;
    };
    return Save(name, write) && !bEmpty;
}

bool KxBuffer::SaveToFile(const KxFilename& name, int nCount) const
{
    return SaveDataToFile(name, GetData(), std::min<int64_t>(nCount, m_nSize));
}
