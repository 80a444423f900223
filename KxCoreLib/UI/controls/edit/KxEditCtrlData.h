#pragma once

#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlLayout.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlPosition.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlState.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrlTag.h"
#include "KxCoreLib/UI/controls/suggestions/KxSuggestion.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "interfaces/ISpellChecker.h"

class IKxFont;
class IKxMenu;
class KxEditCtrl;
class KxMenuInfoEx;
class KxMenuManager;

// The text of an edit control with its caret, its undo states and its behaviour: the second half of KxEditCtrl. What
// the creator may choose are plain members, to be set before the first layout.
class KxEditCtrlData : public ISpellCheckerCallback
{
public:
    enum ReadOnly : int
    {
        WRITABLE,
        NO_CARET,    // as the text of a drop-down list
        READ_ONLY,   // caret, selection and copying, but no change
    };
    enum TextFormat : int
    {
        PLAIN,    // line breaks as "\r\n", no tags
        STORED,   // as it is held, with the mark-up
        MARKUP,   // a selection gets the tags that were in force
    };
    enum NotifyMode : int
    {
        SILENT,
        NORMAL,
        FORCED,   // also when the text is the same
    };
    struct CColors
    {
        int m_nText = -1;
        int m_nSelectedText = -1;
        int m_nCueText = -1;
        int m_nLinkHover = -1;
        int m_nBackground = -1;
        int m_nSelectionBackground = -1;
    };

    KxEditCtrlData();
    KxEditCtrlData(const KxEditCtrlData&) = delete;
    KxEditCtrlData& operator=(const KxEditCtrlData&) = delete;

    void OnSpellCheckerChanged() override;
    virtual ~KxEditCtrlData();
    virtual KxString GetText(bool bSelectionOnly, int nFormat);
    virtual bool SetText(const KxString& text, int nNotifyMode, bool bRaw);
    virtual KxString GetCueText() { return m_cueText; }
    virtual KxEditCtrl* GetWnd() { return nullptr; }
    virtual IKxFont* GetFont() { return nullptr; }
    virtual void ReleaseMouseCapture() {}
    virtual bool IsCueTextBold() { return false; }
    virtual bool IsEnabled();
    virtual bool IsTextCentered() { return m_bCenterText; }
    virtual bool ShowsGoButton() { return false; }
    virtual bool ShowsClearButton() { return true; }
    virtual bool HasDropDownButton() { return false; }
    virtual bool AppendsTokenOnFocus() { return false; }
    virtual void ShowContextMenu(KxPoint screen);
    virtual bool OnEnter();
    virtual bool OnLinkClick(KxPoint point, int nReserved, KxEditCtrlTagStack& tags);
    virtual bool ProcessKey(int nKey, bool bControl = false, bool bShift = false);
    virtual bool OnSearchGo() { return true; }
    virtual bool OnDropDownButton() { return true; }
    virtual void OnTakeFocus() {}
    virtual void OnTextChanged() {}
    virtual void OnTextChangedDelayed() {}
    virtual void OnFocusLost() {}
    virtual int GetChangeNotifyDelay() { return m_nChangeNotifyDelay; }
    virtual bool OnLayoutChanged() { return true; }
    virtual bool GetAutoCompleteList(KxStringArray& /*candidates*/) { return false; }
    virtual KxString GetAutoCompleteDelimiters() { return {}; }
    virtual KxSuggestion* CreateSuggestion() { return nullptr; }
    virtual bool CreateScrollbars(CLayoutHelper* /*pLayout*/) { return true; }
    virtual bool LayoutScrollbars() { return true; }
    virtual KxEditCtrlToken* CreateTextToken(const KxString& text);
    virtual bool FiltersPlainText() { return false; }

    // The content (KxEditCtrlData.cpp)
    KxEditCtrlToken* GetToken(int nIndex) const;   // or null
    bool RemoveToken(int nIndex);
    bool IsEmpty() const;
    bool IsWritable();   // by the user, now
    int GetFontHeight();
    KxRect GetTextRect() const { return m_textRect; }
    void EnableSpellCheck(bool bEnable);

    // Mark-up (KxEditCtrlDataMarkup.cpp)
    void ReadSymbol(KxEditCtrlTagStack& tags, const KxString& markup, int& nPosition, wchar_t& character,
                    KxEditCtrlSymbol& symbol);
    void ReadTagsUpTo(KxEditCtrlTagStack& tags, const KxString& markup, int nIndex);
    int ReadTagsBeforeSelection(KxEditCtrlTagStack& tags);   // up to the first selected character; answers its index
    KxString GetVisibleText(KxEditCtrlTagStack& tags, const KxString& markup,
                            KxMap<int, int, int, int, true>* pIndexes);   // from indexes of the mark-up to the result's
    KxString ExtractMarkup(KxEditCtrlTagStack& tags, const KxString& markup, int nStart, int nEnd);
    bool RemoveEmptyElements(KxString& markup);
    void SetMarkupText(const KxString& text);

    // Undo (KxEditCtrlDataUndo.cpp)
    void SaveState();
    void ClearUndo();

    // The window's side (KxEditCtrl.cpp)
    void SetColors(int nText, int nBackground);
    void SetSearchMenuButtonShown(bool bShown);

    // Caret and keys (KxEditCtrlDataCaret.cpp)
    int GetCaretX(const KxEditCtrlPosition& position, int& nLine);
    void UpdateCaret();
    void ScrollToPosition(const KxEditCtrlPosition& position);
    void SelectAll();
    void MoveCaretToStart();
    void MoveCaretToEnd();
    bool TakeFocus(const KxEditCtrlPosition* pPosition, int nSelectAll);   // -1: as the control usually does
    bool Focus(int nSelectAll) { return TakeFocus(nullptr, nSelectAll); }
    bool FocusIfNotFocused(int nSelectAll);
    void EndEditing(bool bNotify);
    void ShowMenuButtonMenu();

    // Clipboard, menu, formatting (KxEditCtrlDataClipboard.cpp)
    bool Copy();
    bool Cut();
    bool CutUnlessPassword();
    bool Paste();
    void BuildContextMenu(IKxMenu* pMenu, const KxEditCtrlPosition& position);
    void TrackMenu(KxMenuManager& manager, KxPoint screen, KxMenuInfoEx& chosen);
    bool ExecuteMenuCommand(const KxMenuInfoEx& chosen);
    void ApplyTag(const KxEditCtrlTag& tag);
    void ToggleBold();
    void ToggleItalic();
    void ToggleUnderline();

    // Suggestions (KxEditCtrlDataSuggestions.cpp)
    void StartSuggestionSearch();

    // Changes (KxEditCtrlDataChanges.cpp)
    bool InsertText(const KxString& text, bool bSelectInserted, int nMode, int nCaretAdjust);   // mode 1: mark-up
    bool NormalizeInsertedText(KxString& text, int nMode);
    KxString PickCompletion(const KxString& typed, const KxStringArray& candidates, bool bWhole);
    bool AcceptInlineCompletion();
    bool Delete();
    bool DeleteIfWritable();
    void ClearText(bool bFocus);
    void TidyMarkup();
    int AddTextToken(const KxString& text, bool bAllowEmpty, int nNotifyMode, bool bRaw);   // its index, -1: none
    void OnContentChanged(bool bReplaced, int nNotifyMode);                                 // replaced: as a whole
    bool Undo();
    bool Redo();

    // What the creator may choose
    bool m_bShowMenuButton = false;
    bool m_bShowClearButton = false;
    bool m_bCueTextEnabled = true;
    bool m_bCueTextWhenFocused = false;
    int m_nCueTextFormat = 5;    // as the image library takes it: in the middle both ways
    int m_nStateLimit = 1000;    // undo states; negative: all
    int m_nMaximumLength = -1;   // of the plain text; below 1: none
    bool m_bMultiLine = false;
    bool m_bKeepTabs = false;
    bool m_bSelectAllOnFocus = true;
    int m_nReadOnly = WRITABLE;
    KxString m_cueText;
    bool m_bCenterText = false;
    bool m_bEnterNotifies = false;      // Return tells NOTIFY_ENTER, before it does what it does
    bool m_bEnterEndsEditing = false;   // Return tells NOTIFY_EDITING_ENDED, as leaving the field does, and no more
    int m_nChangeNotifyDelay = 10;      // ms
    bool m_bNoFrame = false;
    bool m_bPassword = false;
    bool m_bMarkup = false;
    bool m_bFormatMenu = false;
    bool m_bShowFieldLabels = false;
    bool m_bSuggestions = false;
    bool m_bEnterWanted = false;   // Return does not press the dialog's default button
    bool m_bRightToLeft = false;
    bool m_bValidate = false;

    // State, for the parts of the control
    KxOwnedPtrArray<KxEditCtrlToken> m_tokens;
    KxEditCtrlLayout m_layout;
    IKxFont* m_pBoldFont = nullptr;                                   // owned; fonts are released
    KxMap<wchar_t, wchar_t, KxSize, KxSize, true> m_characterSizes;   // in the control's own font
    KxEditCtrlSelection m_selection;
    bool m_bTakingFocus = false;
    bool m_bFocused = false;   // has the keyboard and can be edited or selected: the caret blinks
    bool m_bMenuOpen = false;
    int m_nScrollX = 0;
    int m_nScrollY = 0;
    bool m_bMouseSelecting = false;
    KxRect m_frameRect{};
    KxRect m_textRect{};
    KxRect m_caretRect{};    // empty while it is hidden
    int m_nBlinkCount = 0;   // the caret shows while it is even
    KxTypedWndPtr<KxButton> m_menuButton;
    KxTypedWndPtr<KxButton> m_clearButton;
    KxTypedWndPtr<KxButton> m_goButton;
    KxTypedWndPtr<KxButton> m_dropDownButton;
    int m_nCurrentState = -1;   // the undo state that matches the content
    bool m_bRestoring = false;
    KxOwnedPtrArray<KxEditCtrlState> m_states;   // oldest first
    bool m_bCustomColors = false;
    CColors m_colors;
    KxString m_lastNotifiedText;
    bool m_bChangePending = false;
    int m_nCompletionToken = -1;   // where a completion was proposed
    KxString m_completionText;
    KxOwnedPtr<ISpellChecker> m_pSpellChecker{nullptr, KxOwnedPtr<ISpellChecker>::OWNED};
    KxOwnedPtr<KxSuggestion> m_pSuggestion{nullptr, KxOwnedPtr<KxSuggestion>::OWNED};
    KxString m_textBeforeSuggestion;   // before the entry that was searched last

private:
    void EnsureCaretToken();
    bool MoveHorizontally(int nKey, bool bControl, bool bShift);
    void MoveVertically(int nLines, bool bShift);
    void MoveToEdge(bool bEnd, bool bControl, bool bShift);
    void ShowMove(bool bHadSelection);
    bool ProcessReturn();
    bool ProcessEscape(bool bShift);
    bool ProcessEditKey(int nKey, bool bControl, bool bShift);
    void DeleteByKey(int nDirection, bool bControl);
    bool ProcessShortcut(int nKey, bool bShift);
    KxString CompleteText(const KxString& text);
    bool DeleteInDirection(int nDirection);
    bool RestoreState(int nState);
    void AppendSpellingItems(IKxMenu* pMenu, KxEditCtrlPosition position);
    void AppendFormatItems(IKxMenu* pMenu);
    void ReplaceBySuggestion(KxString data);
    void ApplyFont(const wchar_t* pAttribute, const KxString& value);
    KxString FormatRange(KxEditCtrlTagStack& tags, const KxString& range, const KxEditCtrlTag& tag,
                         const KxString& open, const KxString& close);

    KxEditCtrlPosition m_lineMoveEnd;   // where Up or Down led last,
    int m_nLineMoveX = 0;               // and the column in which the next one goes on
};
