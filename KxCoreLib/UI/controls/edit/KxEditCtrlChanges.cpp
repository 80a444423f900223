/*
 * Answers requests to insert, complete, delete, undo or redo with false or an empty string, and
 * leaves the tokens, the selection and the undo states as they are. The text passed to
 * NormalizeInsertedText by reference comes back unaltered, and OnContentChanged neither lays out
 * nor notifies.
 */
#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"

bool KxEditCtrlData::InsertText(const KxString& /*text*/, bool /*bSelectInserted*/, int /*nMode*/, int /*nCaretAdjust*/)
{
    return false;
}

bool KxEditCtrlData::NormalizeInsertedText(KxString& /*text*/, int /*nMode*/)
{
    return false;
}

KxString KxEditCtrlData::PickCompletion(const KxString& /*typed*/, const KxStringArray& /*candidates*/, bool /*bWhole*/)
{
    return {};
}

bool KxEditCtrlData::AcceptInlineCompletion()
{
    return false;
}

bool KxEditCtrlData::Delete()
{
    return false;
}

bool KxEditCtrlData::DeleteIfWritable()
{
    return false;
}

void KxEditCtrlData::ClearText(bool /*bFocus*/) {}

void KxEditCtrlData::TidyMarkup() {}

bool KxEditCtrlData::AddTextToken(const KxString& /*text*/, bool /*bAllowEmpty*/, int /*nNotifyMode*/, bool /*bRaw*/)
{
    return false;
}

void KxEditCtrlData::OnContentChanged(bool /*bEndEditing*/, int /*nNotifyMode*/) {}

bool KxEditCtrlData::Undo()
{
    return false;
}

bool KxEditCtrlData::Redo()
{
    return false;
}
