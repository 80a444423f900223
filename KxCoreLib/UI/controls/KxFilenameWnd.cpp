#include "KxCoreLib/UI/controls/KxFilenameWnd.h"

KxFilenameEdit::KxFilenameEdit(KxFilenameWnd* pOwner) : m_pOwner(pOwner) {}

KxFilenameEdit::~KxFilenameEdit() = default;

bool KxFilenameEdit::GetAutoCompleteList(KxStringArray& candidates)
{
    return KxEditCtrlData::GetAutoCompleteList(candidates);
}

KxString KxFilenameEdit::GetAutoCompleteDelimiters()
{
    return KxEditCtrlData::GetAutoCompleteDelimiters();
}

KxFilenameComboBox::KxFilenameComboBox(KxFilenameWnd* pOwner) : m_pOwner(pOwner) {}

KxFilenameComboBox::~KxFilenameComboBox() = default;

bool KxFilenameComboBox::GetAutoCompleteList(KxStringArray& candidates)
{
    return KxComboBox::GetAutoCompleteList(candidates);
}

KxString KxFilenameComboBox::GetAutoCompleteDelimiters()
{
    return KxEditCtrlData::GetAutoCompleteDelimiters();
}

KxFilenameWnd::KxFilenameWnd() = default;

KxFilenameWnd::~KxFilenameWnd() = default;

bool KxFilenameWnd::Create(const KxWndPtr& /*parent*/, const KxFilename& /*name*/, int /*nMode*/,
                           const KxString& /*filter*/)
{
    return false;
}

KxFilename KxFilenameWnd::GetFilename()
{
    return {};
}

void KxFilenameWnd::SetFilename(const KxFilename& /*name*/, bool /*bUpdateText*/) {}

void KxFilenameWnd::SetHistory(const KxStringArray& /*texts*/) {}

KxWndPtr KxFilenameWnd::GetTextWindow() const
{
    return {};
}

bool KxFilenameWnd::IsFolder() const
{
    return false;
}

void KxFilenameWnd::OnSize(CLayoutHelper* pLayout)
{
    KxCompositeWnd::OnSize(pLayout);
}

void KxFilenameWnd::OnInitialize()
{
    KxCompositeWnd::OnInitialize();
}

void KxFilenameWnd::EnableWindow(bool bEnable)
{
    KxControlWnd::EnableWindow(bEnable);
}

KxString KxFilenameWnd::GetWindowText()
{
    return KxCoreWnd::GetWindowText();
}

void KxFilenameWnd::SetWindowText(const KxString& text)
{
    KxWnd::SetWindowText(text);
}

KxSize KxFilenameWnd::GetPreferredSize(const KxSizeQuery& query)
{
    return KxLayoutWnd::GetPreferredSize(query);
}

void KxFilenameWnd::Browse() {}
