#pragma once

class KxMenu;

// Describes an item of a menu. An id of -1 means none.
class KxMenuInfo
{
public:
    static constexpr int TEXT_SIZE = 1024;

    virtual void Reset();
    virtual void CopyFrom(const KxMenuInfo& other);

    int m_nID = -1;
    wchar_t m_szText[TEXT_SIZE] = {};   // cut when it is longer
    KxMenu* m_pMenu = nullptr;
};
