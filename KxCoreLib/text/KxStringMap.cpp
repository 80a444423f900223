#include "KxCoreLib/text/KxStringMap.h"

#include <algorithm>

int KxUniqueStringArray::InsertAt(int nIndex, const KxString& text)
{
    if (!m_hashes.Add(text.GetHash(!m_bCaseSensitive)))
        return -1;
    nIndex = std::clamp(nIndex, 0, m_strings.GetCount());
    m_strings.InsertAt(nIndex, text);
    return nIndex;
}

void KxUniqueStringArray::RemoveAll()
{
    m_strings.RemoveAll();
    m_hashes.RemoveAll();
}
