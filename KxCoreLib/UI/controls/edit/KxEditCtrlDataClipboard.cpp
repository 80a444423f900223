#include "KxCoreLib/UI/controls/edit/KxEditCtrlData.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/desktop/CClipboardHelper.h"
#include "KxCoreLib/UI/popups/menu/IKxMenu.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/system/KxTools.h"

#include <algorithm>

namespace
{
enum Command : int
{
    COMMAND_CUT = 10000,
    COMMAND_COPY,
    COMMAND_PASTE,
    COMMAND_DELETE,
    COMMAND_UNDO,
    COMMAND_REDO,
    COMMAND_SELECT_ALL,
    COMMAND_SUGGESTION = 10100,
    COMMAND_ADD_WORD,
    COMMAND_BOLD = 10200,
    COMMAND_ITALIC,
    COMMAND_UNDERLINE,
    COMMAND_SMALL = 10300,
    COMMAND_MEDIUM,
    COMMAND_LARGE,
    COMMAND_COLOR,
    COMMAND_VIEW = 10400,
};

struct CColorItem
{
    const wchar_t* m_pText;
    int m_nColor;   // 0x00BBGGRR
};
constexpr CColorItem COLORS[] = {{L"Black", 0}, {L"Red", 0xFF}, {L"Green", 0xFF00}, {L"Blue", 0xFF0000}};
}   // namespace

KxString KxEditCtrlData::GetText(bool bSelectionOnly, int nFormat)
{
    if (bSelectionOnly)
        m_selection.Validate();   // an empty text may have no token to point to
    const bool bRange = bSelectionOnly && m_selection.HasSelection();
    const KxEditCtrlPosition& start = m_selection.GetStart();
    const KxEditCtrlPosition& end = m_selection.GetEnd();
    KxString result;
    for (int n = bRange ? start.m_nToken : 0; n < (bRange ? end.m_nToken + 1 : m_tokens.GetCount()); n++)
    {
        KxString text = m_tokens[n]->GetText();
        if (bRange)
        {
            const int nFrom = n == start.m_nToken ? start.m_nOffset : 0;
            const int nTo = n == end.m_nToken ? end.m_nOffset : text.GetLength();
            KxEditCtrlTagStack tags(this);
            text =
                m_bMarkup && nFormat == MARKUP ? ExtractMarkup(tags, text, nFrom, nTo) : text.Mid(nFrom, nTo - nFrom);
        }
        if (FiltersPlainText())
            text.ApplyTextServiceTransform();
        if (nFormat == PLAIN)
        {
            KxEditCtrlTagStack tags(this);
            if (m_bMarkup)
                text = GetVisibleText(tags, text, nullptr);
            text.Replace(L"\n", L"\r\n");
        }
        result = result.IsEmpty() ? text : result + text;
    }
    return result;
}

bool KxEditCtrlData::Copy()
{
    const KxString text = GetText(true, PLAIN);
    if (m_bPassword || text.IsEmpty())   // which would take the clipboard's content away
        return false;
    CClipboardHelper::StringToClipboard(text);
    if (m_bMarkup)
        CClipboardHelper::HTMLToClipboard(GetText(true, MARKUP), true);
    return true;
}

bool KxEditCtrlData::Cut()
{
    return m_selection.HasSelection() && Copy() && DeleteIfWritable();
}

bool KxEditCtrlData::CutUnlessPassword()
{
    return !m_bPassword && Cut();
}

bool KxEditCtrlData::Paste()
{
    KxString text;
    const bool bHtml = m_bMarkup && CClipboardHelper::HTMLFromClipboard(text) && !text.IsEmpty();
    if (!bHtml && (!CClipboardHelper::StringFromClipboard(text) || text.IsEmpty()))
        return false;
    if (!m_bMultiLine)
    {
        text.Replace(L"\r\n", L";");
        text.TrimRightChar(';');
        const int nEnd = text.FindOneOf(L"\r\n");
        if (nEnd >= 0)
            text = text.Left(nEnd);
    }
    return InsertText(text, false, bHtml ? 1 : 0, 0);
}

void KxEditCtrlData::ShowContextMenu(KxPoint screen)
{
    KxEditCtrl* pWindow = GetWnd();
    if (!pWindow || !IsEnabled())
        return;
    KxPoint mouse = screen;
    pWindow->ScreenToClient(mouse);
    KxEditCtrlPosition position(this);
    position.SetToPieceAt(mouse);
    KxMenuManager manager;
    BuildContextMenu(manager.CreateRootMenu(pWindow, nullptr), position);
    KxMenuInfoEx chosen;
    TrackMenu(manager, screen, chosen);
    if (pWindow->IsWindow())
        ExecuteMenuCommand(chosen);
}

void KxEditCtrlData::TrackMenu(KxMenuManager& manager, KxPoint screen, KxMenuInfoEx& chosen)
{
    KxEditCtrl* pWindow = GetWnd();
    m_bMenuOpen = true;
    bool bCancelled = false;
    chosen = manager.TrackPopupMenu(screen, screen, &bCancelled);
    m_bMenuOpen = false;
    if (pWindow->IsWindow() && m_bFocused && !pWindow->HasFocusInside())
        EndEditing(true);
}

static uint32_t GetItemFlags(bool bEnabled, bool bChecked = false)
{
    uint32_t nFlags = 0;
    if (!bEnabled)
        nFlags |= KXMI_DISABLED;
    if (bChecked)
        nFlags |= KXMI_CHECKED;
    return nFlags;
}

static void AppendCommand(IKxMenu* pMenu, int nId, const KxString& text, bool bEnabled, bool bChecked = false)
{
    pMenu->AppendItem(nId, text, GetItemFlags(bEnabled, bChecked), 0, L"");
}

static void AppendShortcutCommand(IKxMenu* pMenu, int nId, const wchar_t* pFormat, bool bEnabled)
{
    AppendCommand(pMenu, nId, FormatString(Translate(pFormat), Translate(L"Ctrl")), bEnabled);
}

void KxEditCtrlData::AppendSpellingItems(IKxMenu* pMenu, KxEditCtrlPosition position)
{
    if (!m_pSpellChecker || position.m_nPiece < 0 || position.m_nPiece >= int(m_layout.m_pieces.size()) ||
        !(m_layout.m_pieces[size_t(position.m_nPiece)].m_nFlags & KxEditCtrlTextDrawPiece::MISSPELLED))
        return;
    position.MoveToPiece();
    int nStart = 0;
    const KxString word = position.GetTokenText().GetWordAt(position.m_nOffset, nullptr, &nStart, true);
    if (word.IsEmpty())
        return;
    const bool bEnabled = IsWritable() && !m_bPassword;
    wchar_t* pSuggestions = DllStrDup(L"");
    m_pSpellChecker->Check(word, &pSuggestions, false, true);
    KxStringArray suggestions;
    suggestions.Deserialize(pSuggestions);
    DllFree(pSuggestions);
    for (const KxString& suggestion : suggestions)
    {
        KxString data;
        data.AppendLengthPrefixedInt(position.m_nToken);
        data.AppendLengthPrefixedInt(nStart);
        data.AppendLengthPrefixedInt(nStart + word.GetLength());
        data.AppendLengthPrefixed(suggestion);
        pMenu->AppendItem(COMMAND_SUGGESTION, suggestion, GetItemFlags(bEnabled), 0, data);
    }
    if (!suggestions.IsEmpty())
        pMenu->AppendSeparator();
    pMenu->AppendItem(COMMAND_ADD_WORD, FormatString(Translate(L"Add '%s' To Dictionary"), word),
                      GetItemFlags(bEnabled), 0, word);
    pMenu->AppendSeparator();
}

void KxEditCtrlData::AppendFormatItems(IKxMenu* pMenu)
{
    if (m_bMarkup && IsWritable())
    {
        KxEditCtrlTagStack tags(this);
        ReadTagsBeforeSelection(tags);
        AppendCommand(pMenu, COMMAND_BOLD, Translate(L"Bold"), true, tags.FindOpenTag(L"b") >= 0);
        AppendCommand(pMenu, COMMAND_ITALIC, Translate(L"Italic"), true, tags.FindOpenTag(L"i") >= 0);
        AppendCommand(pMenu, COMMAND_UNDERLINE, Translate(L"Underline"), true, tags.FindOpenTag(L"u") >= 0);
        pMenu->AppendSeparator();
        AppendCommand(pMenu, COMMAND_SMALL, Translate(L"Small"), true);
        AppendCommand(pMenu, COMMAND_MEDIUM, Translate(L"Medium"), true);
        AppendCommand(pMenu, COMMAND_LARGE, Translate(L"Large"), true);
        IKxMenu* pColors = pMenu->AppendSubMenu(Translate(L"Color"), -1, false, 0, L"");
        for (const CColorItem& color : COLORS)
            pColors->AppendItem(COMMAND_COLOR, Translate(color.m_pText), 0, color.m_nColor, L"");
        pMenu->AppendSeparator();
    }
    pMenu->AppendItem(COMMAND_VIEW, Translate(L"Design View"), GetItemFlags(true, m_bMarkup), 1, L"");
    pMenu->AppendItem(COMMAND_VIEW, Translate(L"HTML View"), GetItemFlags(true, !m_bMarkup), 0, L"");
    pMenu->AppendSeparator();
}

void KxEditCtrlData::BuildContextMenu(IKxMenu* pMenu, const KxEditCtrlPosition& position)
{
    AppendSpellingItems(pMenu, position);
    if (m_bFormatMenu)
        AppendFormatItems(pMenu);
    const bool bWritable = IsWritable();
    const bool bSelection = m_selection.HasSelection();
    KxString clipboard;
    const bool bClipboard = CClipboardHelper::StringFromClipboard(clipboard) && !clipboard.IsEmpty();
    AppendShortcutCommand(pMenu, COMMAND_CUT, L"Cut\t%s+X", bSelection && bWritable && !m_bPassword);
    AppendShortcutCommand(pMenu, COMMAND_COPY, L"Copy\t%s+C", bSelection && !m_bPassword);
    AppendShortcutCommand(pMenu, COMMAND_PASTE, L"Paste\t%s+V", bClipboard && bWritable);
    AppendCommand(pMenu, COMMAND_DELETE, Translate(L"Delete\tDel"), bSelection && bWritable);
    pMenu->AppendSeparator();
    AppendShortcutCommand(pMenu, COMMAND_UNDO, L"Undo\t%s+Z", m_nCurrentState > 0 && bWritable);
    AppendShortcutCommand(pMenu, COMMAND_REDO, L"Redo\t%s+Y", m_nCurrentState + 1 < m_states.GetCount() && bWritable);
    pMenu->AppendSeparator();
    AppendCommand(pMenu, COMMAND_SELECT_ALL, Translate(L"Select All"), true);
}

void KxEditCtrlData::ReplaceBySuggestion(KxString data)
{
    m_selection.m_caret.m_nToken = data.TakeLengthPrefixedInt(0, true);
    m_selection.m_caret.m_nOffset = data.TakeLengthPrefixedInt(0, true);
    m_selection.m_anchor = m_selection.m_caret;
    m_selection.m_anchor.m_nOffset = data.TakeLengthPrefixedInt(0, true);
    InsertText(data.TakeLengthPrefixed(L"", true), true, 0, 0);
}

void KxEditCtrlData::ApplyFont(const wchar_t* pAttribute, const KxString& value)
{
    KxEditCtrlTag tag(L"font");
    tag.AddAttribute(pAttribute, value);
    ApplyTag(tag);
}

bool KxEditCtrlData::ExecuteMenuCommand(const KxMenuInfoEx& chosen)
{
    const int64_t nValue =
        chosen.m_aryPathData.IsEmpty() ? 0 : chosen.m_aryPathData[chosen.m_aryPathData.GetCount() - 1];
    switch (chosen.m_nID)
    {
    case COMMAND_CUT:
        CutUnlessPassword();
        break;
    case COMMAND_COPY:
        Copy();
        break;
    case COMMAND_PASTE:
        Paste();
        break;
    case COMMAND_DELETE:
        DeleteIfWritable();
        break;
    case COMMAND_UNDO:
        Undo();
        break;
    case COMMAND_REDO:
        Redo();
        break;
    case COMMAND_SELECT_ALL:
        SelectAll();
        break;
    case COMMAND_SUGGESTION:
        ReplaceBySuggestion(chosen.m_strData);
        break;
    case COMMAND_ADD_WORD:
        m_pSpellChecker->Check(chosen.m_strData, nullptr, true, true);
        OnSpellCheckerChanged();
        break;
    case COMMAND_BOLD:
        ToggleBold();
        break;
    case COMMAND_ITALIC:
        ToggleItalic();
        break;
    case COMMAND_UNDERLINE:
        ToggleUnderline();
        break;
    case COMMAND_SMALL:
        ApplyFont(L"size", L"75%");
        break;
    case COMMAND_MEDIUM:
        ApplyFont(L"size", L"100%");
        break;
    case COMMAND_LARGE:
        ApplyFont(L"size", L"150%");
        break;
    case COMMAND_COLOR:
    {
        const auto nColor = uint32_t(nValue);
        ApplyFont(L"color",
                  FormatString(L"%02x%02x%02x", int(nColor & 0xFF), int(nColor >> 8 & 0xFF), int(nColor >> 16 & 0xFF)));
        break;
    }
    case COMMAND_VIEW:
        m_bMarkup = nValue != 0;
        OnContentChanged(true, NORMAL);
        break;
    default:
        return false;
    }
    if (GetWnd()->IsWindow())
        FocusIfNotFocused(0);
    return true;
}

// The old tag has nothing that the new one leaves: of a font the colour stays when the size changes.
static bool IsReplaced(const KxEditCtrlTag& old, const KxEditCtrlTag& tag)
{
    return TextEqualsNoCase(old.m_name, tag.m_name) &&
           (tag.m_attributes.IsEmpty() || std::all_of(old.m_attributes.begin(), old.m_attributes.end(),
                                                      [&tag](const KxEditCtrlTag::Attribute* pOld)
                                                      { return !tag.GetAttribute(pOld->m_name).IsEmpty(); }));
}

// Ends those of the open tags that the new one replaces, or opens them again.
static KxString GetReplacedTags(const KxEditCtrlTagStack& tags, const KxEditCtrlTag& tag, bool bOpen)
{
    KxString text;
    for (const KxEditCtrlTag* pTag : tags.m_open)
        if (IsReplaced(*pTag, tag))
            text += bOpen ? pTag->GetOpenText() : pTag->GetCloseText();
    return text;
}

// The range without the tags that are replaced. All others are kept, with the new tag closed around them, so that tags
// stay nested.
KxString KxEditCtrlData::FormatRange(KxEditCtrlTagStack& tags, const KxString& range, const KxEditCtrlTag& tag,
                                     const KxString& open, const KxString& close)
{
    KxString formatted = open;
    KxEditCtrlSymbol symbol;
    wchar_t character;
    for (int nPosition = 0; nPosition < range.GetLength();)
    {
        const int nSymbol = nPosition;
        ReadSymbol(tags, range, nPosition, character, symbol);
        const KxString written = range.Mid(nSymbol, nPosition - nSymbol);
        if (symbol.m_name.IsEmpty())
            formatted += written;
        else if (!symbol.m_pTag || !IsReplaced(*symbol.m_pTag, tag))
            formatted += close + written + open;
    }
    return formatted + close;
}

void KxEditCtrlData::ApplyTag(const KxEditCtrlTag& tag)
{
    if (!m_bMarkup || !IsWritable())
        return;
    KxEditCtrlPosition& caret = m_selection.m_caret;
    KxEditCtrlPosition& anchor = m_selection.m_anchor;
    m_selection.Validate();
    if (!m_selection.HasSelection())
        anchor = caret;
    KxEditCtrlTagStack tags(this);
    const int nStart = ReadTagsBeforeSelection(tags);
    const int nEnd = m_selection.GetEnd().m_nOffset;
    const bool bOn = !tag.m_attributes.IsEmpty() || tags.FindOpenTag(tag.m_name) < 0;
    if (nStart == nEnd && bOn)
    {
        // The caret ends up inside, where typing goes on.
        InsertText(tag.Wrap({}), false, 1, -tag.GetCloseText().GetLength());
        return;
    }
    if (m_tokens.IsEmpty())
        m_tokens.Add(CreateTextToken({}));
    const KxString text = GetText(false, STORED);
    const KxString open = bOn ? tag.GetOpenText() : KxString();
    const KxString before = text.Left(nStart) + GetReplacedTags(tags, tag, false);
    const KxString range =
        FormatRange(tags, text.Mid(nStart, nEnd - nStart), tag, open, bOn ? tag.GetCloseText() : KxString());
    KxString markup = before + range + GetReplacedTags(tags, tag, true) + text.MidToEnd(nEnd);
    caret.m_nOffset = before.GetLength() + open.GetLength();
    anchor.m_nOffset = before.GetLength() + range.GetLength();
    while (RemoveEmptyElements(markup))
        ;
    m_tokens[0]->SetText(markup);
    m_selection.Validate();
    OnContentChanged(false, NORMAL);
}

void KxEditCtrlData::ToggleBold()
{
    ApplyTag(KxEditCtrlTag(L"b"));
}

void KxEditCtrlData::ToggleItalic()
{
    ApplyTag(KxEditCtrlTag(L"i"));
}

void KxEditCtrlData::ToggleUnderline()
{
    ApplyTag(KxEditCtrlTag(L"u"));
}
