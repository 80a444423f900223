/*
 * Compares files by identity and by content, saves a reader's data to a target and hands files to
 * stdio or the desktop. CompareFileContents asks IsSameFile first and reads blocks only for two
 * different files. SaveReaderToFile sends both kinds of target through CopyBlocks, which gets the
 * write step as a callable, so the check for a complete copy is the same for both.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/files/KxSystemProgram.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "interfaces/IKxReader.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <sys/stat.h>
#include <vector>

// Names that differ only in case are different files on most disks, so the disk is asked first.
bool KxFileSystem::IsSameFile(KxString& a, KxString& b)
{
    a = GetLongFilename(a, false);
    b = GetLongFilename(b, false);
    if (a == b)
        return true;
    struct stat first;
    struct stat second;
    const bool bFirstExists = stat(KxNativePath(KxFilename::Find(a).GetLocalPath()), &first) == 0;
    const bool bSecondExists = stat(KxNativePath(KxFilename::Find(b).GetLocalPath()), &second) == 0;
    if (bFirstExists && bSecondExists)
        return first.st_dev == second.st_dev && first.st_ino == second.st_ino;
    // With neither on the disk, only the texts are left to compare, here without case. If just one
    // exists, they differ.
    return !bFirstExists && !bSecondExists && TextEqualsNoCase(a, b);
}

KxString KxFileSystem::GetLongFilename(const KxString& name, bool /*bForce*/)
{
    return name;
}

static bool ReadBlock(IKxReader& reader, std::vector<uint8_t>& block, int nBytes)
{
    return reader.Read(block.data(), nBytes) == nBytes;
}

static bool HaveSameContent(IKxReader& a, IKxReader& b)
{
    constexpr int64_t BLOCK = 65536;
    std::vector<uint8_t> first(BLOCK);
    std::vector<uint8_t> second(BLOCK);
    int64_t nLeft = a.GetLength();
    if (nLeft != b.GetLength())
        return false;
    while (nLeft > 0)
    {
        // The last step asks for just what is left, since ReadBlock takes a short answer as a
        // failure: 150000 bytes go as 65536, 65536 and 18928.
        const int nBytes = int(std::min(nLeft, BLOCK));
        if (!ReadBlock(a, first, nBytes) || !ReadBlock(b, second, nBytes) ||
            memcmp(first.data(), second.data(), size_t(nBytes)) != 0)
            return false;
        nLeft -= nBytes;
    }
    return true;
}

bool KxFileSystem::CompareFileContents(const KxString& a, const KxString& b, bool bResultIfUnreadable)
{
    // IsSameFile writes to its arguments, so it gets copies.
    KxString first = a;
    KxString second = b;
    // A file equals itself without being read, but if it does not exist the caller's default
    // answers.
    if (IsSameFile(first, second))
        return GetFileExists(a, true) || bResultIfUnreadable;
    const std::unique_ptr<IKxReader> pFirst(CreateGenericReader(a));
    const std::unique_ptr<IKxReader> pSecond(CreateGenericReader(b));
    if (!pFirst || !pSecond || !pFirst->Open() || !pSecond->Open())
        return bResultIfUnreadable;
    return HaveSameContent(*pFirst, *pSecond);
}

// From the position of the source to its end. True when that was all of it.
template <class WRITE>
static bool CopyBlocks(IKxReader& source, WRITE write)
{
    constexpr int64_t BLOCK = 1048576;
    int64_t nWritten = 0;
    KxBuffer block;
    for (; block.ReadFromReader(&source, BLOCK); nWritten += block.GetSize())
        if (!write(block.GetData(), int(block.GetSize())))
            return false;
    // The loop may also stop before the end of the source, which the sum reveals: if 3000000 bytes
    // break off after two full blocks, it is 2097152 and the result is false.
    return nWritten == source.GetLength();
}

bool KxFileSystem::SaveReaderToFile(IKxReader* pSource, const KxFilename& target)
{
    if (!pSource || !pSource->IsOpen() || pSource->GetLength() < 0)
        return false;
    const KxString path = target.GetLocalPath();
    if (path.Find(L"://") >= 0)
    {
        const std::unique_ptr<IKxReader> pTarget(CreateGenericReader(target.GetXMLFN()));
        return pTarget && pTarget->Create() &&
               CopyBlocks(*pSource,
                          [&](const void* pData, int nBytes) { return pTarget->Write(pData, nBytes) == nBytes; });
    }
    KxStagedFile newFile(KxNativePath(path).GetBytes());
    const auto write = [&](const void* pData, int nBytes) { return WriteAll(newFile.GetDescriptor(), pData, nBytes); };
    // The order matters: the new file takes the target's name only after the last block is written
    // and the sum is right, so a failed copy does not replace the target.
    return newFile.IsValid() && CopyBlocks(*pSource, write) && newFile.TakeTargetName();
}

FILE* KxFileSystem::OpenStdioFile(const KxString& name, const wchar_t* pMode)
{
    std::string mode = KxNativePath(pMode).GetBytes();
    if (mode.empty())
        return nullptr;
    // fopen wants r, w or a in front, so the letter goes second: "rb" becomes "reb". An empty mode
    // has no such place and was refused above.
    mode.insert(mode.begin() + 1, 'e');   // close-on-exec
    return fopen64(KxNativePath(name), mode.c_str());
}

bool KxFileSystem::OpenContainingFolder(const KxFilename& file)
{
    // Byte by byte, since a folder's name may be no UTF-8.
    const KxNativePath folder(file.GetPath());
    KxString url(L"file://");
    for (const char ch : folder.GetBytes())
    {
        // Slashes stay as separators. The other bytes are passed on unsigned, as a char above 127
        // can be negative.
        if (ch == '/')
            url.AppendChar(L'/');
        else
            url.AppendURLEscapedByte(uint8_t(ch), L'%');
    }
    return RunSystemProgram({"xdg-open", KxNativePath(url).GetBytes()}) == 0;
}

int UnmapFilename(const wchar_t*, bool)
{
    ReportNotImplemented(L"GlobalFunc UnmapFilename");
    return 0;
}

int GetFileAttributes(const wchar_t*)
{
    ReportNotImplemented(L"GlobalFunc: GetFileAttributes");
    return 0;
}

int SetFileAttributes(const wchar_t*, uint32_t)
{
    ReportNotImplemented(L"GlobalFunc: SetFileAttributes");
    return 0;
}
