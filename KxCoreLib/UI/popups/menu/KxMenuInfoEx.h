#pragma once

#include "KxCoreLib/UI/popups/menu/KxMenuInfo.h"
#include "KxCoreLib/text/KxStringArray.h"

#include <cstdint>

// Describes an item of a menu with all that leads to it.
class KxMenuInfoEx : public KxMenuInfo
{
public:
    void Reset() override;

    KxString m_strText;
    KxString m_strData;
    KxString m_strPath;             // of the items above, each with '\\' after it
    KxStringArray m_aryPathTexts;   // from the first level down to the item
    KxNumberArray<int64_t> m_aryPathData;
    int m_nGroup = -1;
};
