/*
 * Writes texts and bytes to files along one path. Save makes the folders, lets a callback write
 * into a staged file and gives that file its final name only after the callback succeeded.
 * KxString::SaveToFile cleans the new names and picks an encoder for the callback, while
 * KxBuffer::SaveDataToFile writes raw bytes and syncs them.
 */
#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxByteText.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <algorithm>
#include <cstring>
#include <memory>

// Makes the folders on the way. An existing file keeps its content until all of the new one is written.
template <class WRITE>
static bool Save(const KxFilename& name, WRITE write)
{
    const KxString path = name.GetLocalPath();
    // Without a slash the search gives -1 and the name starts at 0, with an empty folder;
    // "/x/a.txt" gives 3 and the folder "/x/".
    const int nName = path.ReverseFindChar(L'/') + 1;
    KxString folder = path.Left(nName);
    if (!folder.IsEmpty() && !KxFileSystem::MakeDirectoryTree(folder, false))   // which finds the user's home for "~"
        return false;
    KxStagedFile newFile(KxNativePath(folder + path.MidToEnd(nName)).GetBytes());
    return newFile.IsValid() && write(newFile.GetDescriptor()) && newFile.TakeTargetName();
}

static bool CanWriteText(unsigned nEncoding)
{
    // A code in this range without a case of its own in SaveToFile is written as UTF-8.
    return nEncoding >= TEXT_LATIN1 && nEncoding <= TEXT_UTF8_MARK;
}

static bool WriteLatin1(int nFile, const KxString& text)
{
    // The length comes from strlen, so writing ends at the first zero byte.
    const KxStringNarrow bytes(text, 0);
    return text.IsEmpty() || WriteAll(nFile, bytes, int64_t(strlen(bytes)));
}

static bool WriteUTF8(int nFile, const KxString& text)
{
    KxBuffer bytes;
    // Measured first, then converted: both calls need the same arguments, or the bytes would not
    // fit the buffer.
    const int64_t nBytes = WideToUTF8Length(text, false, text.GetLength());
    // An empty text needs no bytes and counts as written; for another text this is a failure.
    if (!bytes.Extend(nBytes))
        return text.IsEmpty();
    WideToUTF8(text, reinterpret_cast<char*>(bytes.GetData()), false, text.GetLength());
    return WriteAll(nFile, bytes.GetData(), nBytes);
}

static bool WriteUTF16(int nFile, const KxString& text)
{
    // Counted in units, not characters: U+1F600 is one character but two units, so four bytes.
    int64_t nUnits;
    const std::unique_ptr<uint16_t[]> pUnits(WideToUTF16Alloc(text, text.GetLength(), &nUnits));
    return WriteAll(nFile, pUnits.get(), nUnits * int64_t(sizeof(uint16_t)));
}

// What exists is taken as it is; only the names that are new get no characters that other systems refuse.
static KxString CleanNewNames(const KxString& path)
{
    struct stat status;
    int nKnown = path.GetLength();
    // For "/d/n/f" where just "/d" exists this tries lengths 6, 5 and 3, and "n/f" is left to
    // clean. Leaving out the last character steps over a closing slash, which would be found again
    // forever.
    while (nKnown > 0 && stat(KxNativePath(path.Left(nKnown)), &status) != 0)
        nKnown = path.Left(nKnown - 1).ReverseFindChar(L'/') + 1;
    KxString names = path.MidToEnd(nKnown);
    KxFileSystem::CleanFilename(names, true, '_', true, true);
    return path.Left(nKnown) + names;
}

bool KxString::SaveToFile(const KxString& fileName, unsigned nEncoding) const
{
    if (!CanWriteText(nEncoding))
        return false;
    return Save(KxFilename::FromPath(CleanNewNames(fileName)),
                [this, nEncoding](int nFile)
                {
                    switch (nEncoding)
                    {
                    case TEXT_LATIN1:
                        return WriteLatin1(nFile, *this);
                    case TEXT_UTF8_MARK:
                        return WriteAll(nFile, "\xEF\xBB\xBF", 3) && WriteUTF8(nFile, *this);
                    case TEXT_UTF16:
                        // The units follow in memory order, which agrees with this mark on a
                        // little-endian machine.
                        return WriteAll(nFile, "\xFF\xFE", 2) && WriteUTF16(nFile, *this);
                    case TEXT_UTF16_PLAIN:
                        return WriteUTF16(nFile, *this);
                    default:
                        return WriteUTF8(nFile, *this);
                    }
                });
}

bool KxBuffer::SaveDataToFile(const KxFilename& name, const void* pData, int64_t nBytes)
{
    const bool bEmpty = !pData || nBytes < 1;   // empties the file
    // Synced before the name is taken, so the old file is not replaced by content that is still on
    // its way to the disk. Without data the file ends up empty and the result is false.
    return Save(name, [&](int nFile) { return bEmpty || (WriteAll(nFile, pData, nBytes) && SyncToDisk(nFile)); }) &&
           !bEmpty;
}

bool KxBuffer::SaveToFile(const KxFilename& name, int nCount) const
{
    // A count above the size is cut to it; zero or less empties the file.
    return SaveDataToFile(name, GetData(), std::min<int64_t>(nCount, m_nSize));
}
