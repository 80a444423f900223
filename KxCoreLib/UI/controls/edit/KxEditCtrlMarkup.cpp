#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

void KxEditCtrlData::ReadSymbol(KxEditCtrlTagStack& /*tags*/, const KxString& /*markup*/, int& /*nPosition*/,
                                wchar_t& /*character*/, KxEditCtrlSymbol& /*symbol*/)
{
}

void KxEditCtrlData::ReadTagsUpTo(KxEditCtrlTagStack& /*tags*/, const KxString& /*markup*/, int /*nIndex*/) {}

void KxEditCtrlData::ReadTagsBeforeSelection(KxEditCtrlTagStack& /*tags*/) {}

KxString KxEditCtrlData::GetVisibleText(KxEditCtrlTagStack& /*tags*/, const KxString& /*markup*/,
                                        KxMap<int, int, int, int, true>* /*pIndexes*/)
{
    return {};
}

KxString KxEditCtrlData::ExtractMarkup(KxEditCtrlTagStack& /*tags*/, const KxString& /*markup*/, int /*nStart*/,
                                       int /*nEnd*/)
{
    return {};
}

bool KxEditCtrlData::RemoveEmptyElements(KxString& /*markup*/)
{
    return false;
}

void KxEditCtrlData::SetMarkupText(const KxString& /*text*/) {}
