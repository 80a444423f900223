#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxDirectoryScanner.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/KxLog.h"

#include <algorithm>

void KxFilename::AppendQueryParameter(const KxString& parameter)
{
    m_name += (m_name.FindChar(L'?') < 0 ? L"?" : L"&") + parameter;
}

KxString KxFilename::CombinePath(const KxString& relative, const KxString& base)
{
    if (base.IsEmpty() || relative.Find(L"://") >= 0 || relative.StartsWithChar(L'/', false))
        return relative;
    if (!base.EndsWithChar(L'/', false))
        return base + L"/" + relative;
    const KxString baseWithoutRoot = base.StartsWithChar(L'/', false) ? base.MidToEnd(1) : base;
    return relative.StartsWith(baseWithoutRoot, true) ? relative : base + relative;
}

bool KxFilename::SplitURL(const KxString& url, KxString& prefix, KxString& path, KxString& query)
{
    const KxString text = url;   // an output may be the same string
    prefix.Empty();
    path.Empty();
    query.Empty();
    const int nScheme = text.Find(L"://");
    const int nPath = nScheme < 0 ? -1 : text.FindChar(L'/', nScheme + 3);
    if (nPath < 0)
        return false;
    const int nQuery = text.FindChar(L'?', nPath);
    const int nPathEnd = nQuery < 0 ? text.GetLength() : nQuery;
    prefix = text.Left(nPath + 1);
    path = text.Mid(nPath + 1, nPathEnd - nPath - 1);
    query = text.MidToEnd(nPathEnd);
    return true;
}

void KxFilename::EncodeQuery()
{
    KxString prefix;
    KxString path;
    KxString query;
    if (!SplitURL(m_name, prefix, path, query))
        return;
    query.URLEncode(L'%', false);
    m_name = prefix + path + query;
}

void KxFilename::DecodeQuery()
{
    KxString prefix;
    KxString path;
    KxString query;
    if (!SplitURL(m_name, prefix, path, query))
        return;
    query.URLDecodePath();
    m_name = prefix + path + query;
}

bool KxFilename::IsValidURL() const
{
    KxString text = m_name;
    return IsValidURLText(text);
}

bool KxFilename::IsValidURLText(KxString& text)
{
    const int nScheme = text.Find(L"://");
    if (nScheme > 0)
    {
        if (!text.Left(nScheme).ContainsOnly(true, true, L"", 1, 16))
            return false;
        text.DeleteLeft(nScheme + 3);
    }
    const int nPath = text.FindChar(L'/');
    text = nPath < 0 ? text : text.Left(nPath);
    text.DeleteBeforeChar(L'@', true);
    const int nPort = text.ReverseFindChar(L':');
    if (nPort >= 0)
    {
        if (!text.MidToEnd(nPort + 1).ContainsOnlyDigits(1, 5))
            return false;
        text = text.Left(nPort);
    }
    return text.ContainsOnly(true, true, L"-.", 1, 512);
}

static KxStringArray SplitAtSlashes(const KxString& path)
{
    KxStringArray pieces;
    pieces.SplitByChar(path, L'/');
    if (pieces.IsEmpty() && !path.IsEmpty())
        pieces.Add(KxString());   // the root, as every absolute path begins
    return pieces;
}

bool KxFilename::MakeRelative(const KxString& base, bool bLeadingDot, bool bAllowUnrelated)
{
    KxStringArray path = SplitAtSlashes(m_name);
    if (m_name == L"/")
        path.Add(KxString());   // nothing in the root
    const KxStringArray basePath = SplitAtSlashes(base);
    int nCommon = 0;
    while (nCommon < path.GetCount() - 1 && nCommon < basePath.GetCount() && path[nCommon] == basePath[nCommon])
        nCommon++;

    KxStringArray relative;
    if (nCommon == 0)
    {
        if (!bAllowUnrelated || IsValidURL())
            return false;
        relative.Add(L".");
        relative.Add(L"..");
    }
    else
    {
        if (bLeadingDot)
            relative.Add(L".");
        for (int n = nCommon; n < basePath.GetCount(); n++)
            relative.Add(L"..");
    }
    for (int n = nCommon; n < path.GetCount(); n++)
        relative.Add(path[n]);
    m_name = relative.JoinWithChar(L'/', false);
    return true;
}

bool KxFilename::MakeAbsolute(KxString& relative, const KxString& base)
{
    if (base.IsEmpty() || relative.StartsWithChar(L'/', false) || !IsLocalFilename(relative))
        return false;
    KxStringArray pieces = SplitAtSlashes(base);
    const int nLast = pieces.GetCount() - 1;
    if (!base.EndsWithChar(L'/', false) && pieces[nLast].FindChar(L'.') >= 0)
        pieces.RemoveAt(nLast);   // a file
    pieces.SplitAppend(relative, L"/", false);

    KxStringArray path;
    for (const KxString& piece : pieces)
        if (piece == L"." || (piece == L".." && path.GetCount() == 1))
            continue;   // the root has no folder above it
        else if (piece == L".." && path.GetCount() > 1)
            path.RemoveAt(path.GetCount() - 1);
        else
            path.Add(piece);
    relative = path.JoinWithChar(L'/', false);
    if (relative.IsEmpty() && base.StartsWithChar(L'/', false))
        relative = L"/";
    return true;
}

namespace
{

// The components of a URL; those that are there keep their marks: "http:", "//host", "/path", "?query", "#fragment".
struct CURLComponents
{
    KxString m_scheme;
    KxString m_authority;
    KxString m_path;
    KxString m_query;
    KxString m_fragment;

    bool Split(const KxString& url)
    {
        KxString rest = url;
        const int nMark = rest.FindOneOf(L":/?#");
        if (nMark > 0 && rest[nMark] == L':')
            m_scheme = Take(rest, nMark + 1);
        if (rest.StartsWith(L"//", false))
            m_authority = Take(rest, rest.FindOneOf(L"/?#", 2));
        m_path = Take(rest, rest.FindOneOf(L"?#"));
        m_query = Take(rest, rest.FindChar(L'#'));
        m_fragment = rest;
        return HasValidHost();
    }

private:
    static KxString Take(KxString& rest, int nLength)
    {
        const KxString taken = nLength < 0 ? rest : rest.Left(nLength);
        rest.DeleteLeft(taken.GetLength());
        return taken;
    }

    // An address in brackets ends the host.
    bool HasValidHost() const
    {
        const int nHost = std::max(m_authority.FindChar(L'@') + 1, m_authority.IsEmpty() ? 0 : 2);
        if (nHost >= m_authority.GetLength() || m_authority[nHost] != L'[')
            return true;
        const int nEnd = m_authority.FindChar(L']', nHost);
        return nEnd > 0 && (nEnd + 1 == m_authority.GetLength() || m_authority[nEnd + 1] == L':');
    }
};

KxString RemoveDotSegments(const KxString& path)
{
    KxString result;
    for (int nStart = 0, nEnd = 0; nStart < path.GetLength(); nStart = nEnd)
    {
        nEnd = path.FindChar(L'/', nStart + 1);
        const bool bLast = nEnd < 0;
        if (bLast)
            nEnd = path.GetLength();
        const KxString segment = path.Mid(nStart, nEnd - nStart);   // with the '/' before it
        const bool bUp = segment == L"/.." || segment == L"..";
        if (bUp)
            result.DeleteRight(result.GetLength() - std::max(result.ReverseFindChar(L'/'), 0));
        if (!bUp && segment != L"/." && segment != L".")
            result += segment;
        else if (bLast)
            result.AppendChar(L'/');
    }
    return result;
}

}   // namespace

bool KxFilename::ResolveURL(KxString& reference, KxString& base)
{
    if (reference.IsEmpty())
        return false;
    if (base.StartsWith(L"//", false))
        base = L"http:" + base;
    if (reference.StartsWith(L"//", false))
    {
        const int nScheme = base.FindChar(L':');
        const bool bHasScheme = nScheme >= 0 && base.Find(L"//", nScheme) == nScheme + 1;
        reference = (bHasScheme ? base.Left(nScheme + 1) : KxString(L"http:")) + reference;
        return true;
    }

    CURLComponents target;
    CURLComponents from;
    if (!target.Split(reference) || !from.Split(base))
        return false;
    if (target.m_scheme.IsEmpty())
    {
        target.m_scheme = from.m_scheme;
        target.m_authority = from.m_authority;
        if (target.m_path.IsEmpty())
        {
            target.m_path = from.m_path;
            if (target.m_query.IsEmpty())
                target.m_query = from.m_query;
        }
        else if (!target.m_path.StartsWithChar(L'/', false))
        {
            const bool bRoot = from.m_path.IsEmpty() && !from.m_authority.IsEmpty();
            const KxString folder = bRoot ? KxString(L"/") : from.m_path.Left(from.m_path.ReverseFindChar(L'/') + 1);
            target.m_path = folder + target.m_path;
        }
    }
    reference =
        target.m_scheme + target.m_authority + RemoveDotSegments(target.m_path) + target.m_query + target.m_fragment;
    if (reference.StartsWith(L"//", false))
        reference = L"http:" + reference;
    return true;
}

// Takes the excess from the last folder first and leaves each at least nMinFolder characters.
static KxString ShortenFolder(const KxString& folder, int nExcess, int nMinFolder)
{
    KxStringArray pieces;
    pieces.Split(folder, L"\\");
    for (int n = pieces.GetCount() - 1; n >= 0 && nExcess > 0; n--)
    {
        const int nLength = pieces[n].GetLength();
        pieces[n].TruncateWithEllipsis(std::max({nLength - nExcess, nMinFolder, 1}), false);
        nExcess -= nLength - pieces[n].GetLength();
    }
    KxString result = pieces.JoinWithChar(L'\\', false);
    result.EnsureTrailingChar(L'/');
    return result;
}

bool KxFilename::LimitLength(bool bMakeUnique, int nReserved, int nMinExtension, int nMinFolder, unsigned nMargin)
{
    constexpr int MAX_LENGTH = 4095;
    constexpr int NUMBER_SUFFIX = 5;
    if (!IsLocalFilename())
        return false;
    const int nLimit = MAX_LENGTH - int(std::min<unsigned>(nMargin, MAX_LENGTH));
    CParts parts = SplitPath();
    const int nExtension = 1 + std::max(parts.m_extension.GetLength(), nMinExtension);
    const int nFolderExcess = parts.m_base.GetLength() + parts.m_folder.GetLength() + nReserved + nExtension - nLimit;
    if (nFolderExcess > 0)
        parts.m_folder = ShortenFolder(parts.m_folder, nFolderExcess, nMinFolder);
    const int nNameExcess = parts.m_name.GetLength() + parts.m_base.GetLength() + parts.m_folder.GetLength() +
                            nExtension + (bMakeUnique ? NUMBER_SUFFIX : 0) - nLimit;
    if (nNameExcess > 0)
        parts.m_name.TruncateWithEllipsis(std::max(parts.m_name.GetLength() - nNameExcess, 1), false);
    if (nFolderExcess <= 0 && nNameExcess <= 0)
        return false;

    SetFromParts(parts.m_base, parts.m_folder, parts.m_name, parts.m_extension, KxString());
    while (bMakeUnique && KxFileSystem::GetFileExists(m_name, true))
    {
        parts.m_name.IncrementNumberSuffix(false);
        SetFromParts(parts.m_base, parts.m_folder, parts.m_name, parts.m_extension, KxString());
    }
    ParseFilename(false);
    return true;
}

void KxFilename::DeleteFilesInDirectory(const KxString& folder, const KxStringArray& extensions)
{
    KxStringArray files;
    KxDirectoryScanner::ListFiles(folder, files, false, KxString());
    for (const KxString& file : files)
    {
        const KxString extension = FromPath(file).GetExtension();
        if (extension.IsEmpty() || !extensions.Contains(extension))
            continue;
        const bool bDeleted = KxFileSystem::DeleteFile(file);
        LogFormat(2048, L"KxFilename::DeleteFilesInDirectory", L"DeleteFile %s returned %d", file, int(bDeleted));
    }
}
