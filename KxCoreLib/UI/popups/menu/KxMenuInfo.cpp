#include "KxCoreLib/UI/popups/menu/KxMenuInfo.h"

#include <algorithm>

void KxMenuInfo::Reset()
{
    m_nID = -1;
    m_szText[0] = 0;
    m_pMenu = nullptr;
}

void KxMenuInfo::CopyFrom(const KxMenuInfo& other)
{
    m_nID = other.m_nID;
    std::copy(other.m_szText, other.m_szText + TEXT_SIZE, m_szText);
    m_pMenu = other.m_pMenu;
}
