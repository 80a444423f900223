/*
 * Runs glob once in the constructor and keeps its list, which FindNextFile walks by index and
 * turns into file records. m_bActive says that the list is held and must be freed, which Close
 * does once.
 */
#include "KxCoreLib/files/KxFileFind.h"

#include "KxCoreLib/files/KxFileInfo.h"
#include "KxCoreLib/files/KxNativePath.h"

KxFileFind::KxFileFind(const KxString& pattern) : m_pattern(KxFilename::FromPath(pattern))
{
    KxString path = m_pattern.GetLocalPath();
    if (path.IsEmpty())
        return;
    path.EscapeCharacters(L"?[]", L'\\');
    if (path.EndsWithChar(L'/', false))
        path.AppendChar(L'*');
    const int nResult = glob64(KxNativePath(path), GLOB_MARK, nullptr, &m_matches);
    // No match is a valid search with an empty list. After other errors the partial list is freed
    // here, since Close skips an inactive object.
    m_bActive = nResult == 0 || nResult == GLOB_NOMATCH;
    if (!m_bActive)
        globfree64(&m_matches);
}

bool KxFileFind::FindNextFile(KxFileInfo& info)
{
    if (!m_bActive || m_nNext >= m_matches.gl_pathc)
        return false;
    const char* pPath = m_matches.gl_pathv[m_nNext++];
    struct stat status;
    if (stat(pPath, &status) == 0)
        info.Set(KxFilename::FromPath(KxNativePath::ToText(pPath)), &status);
    else
        info.Clear();
    return true;
}

void KxFileFind::Close()
{
    if (m_bActive)
        globfree64(&m_matches);
    m_bActive = false;
    m_nNext = 0;
}

bool KxFileFind::AnyFileMatches(const KxString& pattern)
{
    KxFileInfo info;
    return KxFileFind(pattern).FindNextFile(info);
}
