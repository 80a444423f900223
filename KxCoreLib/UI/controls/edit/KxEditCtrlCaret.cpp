/*
 * Gives the caret, scrolling and focus methods bodies that change nothing: a caller gets x 0 with
 * its line number left as it was, and false as the answer to a request for the focus.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

int KxEditCtrlData::GetCaretX(const KxEditCtrlPosition& /*position*/, int& /*nLine*/)
{
    return 0;
}

void KxEditCtrlData::UpdateCaret() {}

void KxEditCtrlData::ScrollToPosition(const KxEditCtrlPosition& /*position*/) {}

void KxEditCtrlData::SelectAll() {}

void KxEditCtrlData::MoveCaretToStart() {}

void KxEditCtrlData::MoveCaretToEnd() {}

bool KxEditCtrlData::TakeFocus(const KxEditCtrlPosition* /*pPosition*/, int /*nSelectAll*/)
{
    return false;
}

bool KxEditCtrlData::FocusIfNotFocused(int /*nSelectAll*/)
{
    return false;
}

void KxEditCtrlData::EndEditing(bool /*bNotify*/) {}

void KxEditCtrlData::ShowMenuButtonMenu() {}
