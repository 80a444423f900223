#include "KxCoreLib/UI/popups/menu/KxMenuInfoEx.h"

void KxMenuInfoEx::Reset()
{
    KxMenuInfo::Reset();
    m_strText.Empty();
    m_strPath.Empty();
    m_aryPathTexts.RemoveAll();
    m_aryPathData.RemoveAll();
    m_nGroup = -1;
}
