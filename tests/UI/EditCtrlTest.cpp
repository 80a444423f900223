/*
 * Puts an edit field through typing, selection, undo, mark-up, layout and painting and compares
 * its text, pieces or pixels with what is expected. Most tests call the field's own handlers on a
 * window of the fixture, so no key has to travel through the X server; others send real events
 * with xdotool, and the last two drive a separate gallery program and read its output or the
 * clipboard. The randomized tests set two ways to one result against each other, such as a changed
 * layout and a fresh one. Their generators start from fixed seeds, so a failing step comes back in
 * the next run.
 */
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxNotifications.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxNativeEvent.h"
#include "tests/TemporaryHome.h"
#include "tests/UI/Desktop.h"
#include "tests/UI/GalleryProgram.h"
#include "tests/text/PrintKxString.h"

#include <random>

namespace
{
// Tells getPicture in PaintsWhatAnEditChanges whether handling an event has led to a paint. The
// flag is only raised here; whoever wants to know about the next paint has to clear it first.
class PaintedWindow : public KxControlsWnd
{
public:
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override
    {
        m_bPainted = true;
        return KxControlsWnd::OnDraw(pBuffer, rect, pointer);
    }

    bool m_bPainted = false;
};

class EditCtrl : public Desktop
{
protected:
    EditCtrl()
    {
        m_window.Create({}, L"Edit", L"Velmora Test Class", STYLE_CAPTION | STYLE_VISIBLE, {10, 10}, {300, 200});
    }
    // The body of this destructor runs before m_window and then the Desktop base are destroyed, so
    // the window goes while both still exist.
    ~EditCtrl() override { m_window.DestroyWindow(); }

    // Gives a focused field with the caret behind its text and nothing selected. The line mode is
    // set before the text, so that the text comes in under the right mode. The caret is moved
    // after the focus, because a field that gets the focus from a neighbour selects its whole
    // text, and the first letter typed would then replace it.
    KxTypedWndPtr<KxEditCtrl> Create(bool bMultiLine, const KxString& text)
    {
        KxTypedWndPtr<KxEditCtrl> edit = m_window.CreateEditCtrl(L"");
        edit->m_bMultiLine = bMultiLine;
        edit->SetWindowPos({0, 0, 200, 150}, 0, {});
        edit->SetText(text, KxEditCtrl::SILENT, false);
        edit->Focus(0);
        edit->MoveCaretToEnd();
        return edit;
    }

    PaintedWindow m_window;
};

// A name that is changed where it stands: Return takes it over, and so does leaving it; Escape does not. Then the field
// hides. What is typed after that goes to the next one.
class NameWindow : public KxControlsWnd
{
public:
    // Return and the loss of the focus share one handler, while Escape has its own that takes
    // nothing over. m_name is made between the other two, so the tests can tell whether the focus
    // moves on to m_next or falls back to m_first.
    void OnInitialize() override
    {
        KxControlsWnd::OnInitialize();
        m_first = CreateEditCtrl(L"");
        m_name = CreateEditCtrl(L"");
        m_next = CreateEditCtrl(L"");
        m_name->AddNotifyCallback(this, NOTIFY_ACCEPTED, &NameWindow::OnLeft);
        m_name->AddNotifyCallback(this, NOTIFY_FOCUS_LOST, &NameWindow::OnLeft);
        m_name->AddNotifyCallback(this, NOTIFY_CANCELLED, &NameWindow::OnCancelled);
        m_name->AddNotifyCallback(this, NOTIFY_TEXT_CHANGED, &NameWindow::OnTyped);
    }
    // Visibility plays no part here: m_name is given its row of 40 while it is hidden too, and
    // m_next does not move up.
    void OnSize(CLayoutHelper* pLayout) override
    {
        for (const KxWndPtr& field : {KxWndPtr(m_first), KxWndPtr(m_name), KxWndPtr(m_next)})
            SetControlRect(field, pLayout->TakeFromTop(40), false);
    }

    KxTypedWndPtr<KxEditCtrl> m_first;
    KxTypedWndPtr<KxEditCtrl> m_name;
    KxTypedWndPtr<KxEditCtrl> m_next;
    // Grows by one entry with each name taken over. A name that was taken twice would show as
    // "hello;hello;".
    KxString m_taken;

private:
    void OnLeft()
    {
        // Hiding the field can cost it the focus and so lead here again, after Return as well as
        // after Escape. Without this check the first would take the name twice and the second
        // would take a name that was given up.
        if (!m_name->IsVisible())
            return;
        m_taken += m_name->GetWindowText() + L";";
        m_name->Hide();
    }
    void OnCancelled() { m_name->Hide(); }
    // The field vanishes and comes back with each change of its text, and the letters that follow
    // must still reach it. As it is hidden in between, a loss of focus at that moment finds OnLeft
    // doing nothing, so no half-typed name is taken.
    void OnTyped()   // a new layout may do this
    {
        m_name->Hide();
        m_name->Show(true);
    }
};

// What a handler may do with a field while somebody types into it.
class HandledEdit : public KxEditCtrl
{
public:
    // Sets the text from within the notice that it has changed. Upper case stays as it is when
    // converted again and an empty text stays empty, so another call for the new text would settle
    // at once.
    void OnTextChanged() override
    {
        KxString text = GetWindowText();
        text.MakeUpper();
        SetWindowText(text.Find(L"!") >= 0 ? KxString() : text);
    }
};
}   // namespace

// Lets each key go before the next one, since a letter that is held down offers its accents. A
// wchar_t holds a whole code point on Linux, so a smiley is one call of OnChar.
static void Type(KxEditCtrl& edit, const wchar_t* pText)
{
    for (; *pText; pText++)
    {
        edit.OnChar(uint32_t(*pText), 1, 0);
        edit.OnKeyUp(uint32_t(*pText), 1, 0);
    }
}

// Each case starts with the caret at the end of a single-line text, presses its keys in order,
// then types, and compares the whole text.
TEST_F(EditCtrl, KeysChangeTheText)
{
    struct CKey
    {
        // A KEY_ constant or the capital letter of a shortcut, as in {'Z', true} for Ctrl+Z.
        int m_nKey;
        bool m_bControl = false;
        bool m_bShift = false;
    };
    struct CCase
    {
        const wchar_t* m_pText;
        std::vector<CKey> m_keys;
        // Typed after all the keys, which shows where they left the caret and what they selected.
        // Empty when the keys alone make the result.
        const wchar_t* m_pTyped;
        const wchar_t* m_pResult;
    };
    // In "one two" Ctrl+Left goes from 7 to 4 and then to 0, and Ctrl+Right goes from 0 to 4, past
    // the space. An apostrophe does not end a word. For "one two three" Ctrl+Backspace leaves "one
    // two ", and Ctrl+Delete at the start then leaves "two ". Shift+Delete with nothing selected
    // must not remove the next letter as a bare Delete does.
    const CCase CASES[] = {
        {L"one two", {{KEY_LEFT, true}}, L"and ", L"one and two"},
        {L"one two", {{KEY_LEFT, true}, {KEY_LEFT, true}}, L"to ", L"to one two"},
        {L"one two", {{KEY_HOME}, {KEY_RIGHT, true}}, L"more ", L"one more two"},
        {L"one two", {{KEY_LEFT, true, true}}, L"2", L"one 2"},
        {L"I don't", {{KEY_LEFT, true, true}}, L"do", L"I do"},
        {L"one two", {{KEY_HOME, false, true}, {KEY_DELETE}}, L"new", L"new"},
        {L"abc", {{KEY_BACKSPACE}, {KEY_HOME}, {KEY_DELETE}}, L"", L"b"},
        {L"abc", {{KEY_BACKSPACE}, {'Z', true}}, L"", L"abc"},
        {L"abc", {{KEY_BACKSPACE}, {'Z', true}, {'Y', true}}, L"", L"ab"},
        {L"abc", {{KEY_BACKSPACE}, {'Z', true}, {'Z', true, true}}, L"", L"ab"},
        {L"abc", {{KEY_ESCAPE, false, true}}, L"\U0001F600", L"\U0001F600"},
        {L"one two three", {{KEY_BACKSPACE, true}, {KEY_HOME}, {KEY_DELETE, true}}, L"", L"two "},
        // A letter with its marks is one.
        {L"Cafe\u0301 au lait",
         {{KEY_HOME}, {KEY_RIGHT}, {KEY_RIGHT}, {KEY_RIGHT}, {KEY_RIGHT}},
         L"s",
         L"Cafe\u0301s au lait"},
        {L"Cafe\u0301", {{KEY_BACKSPACE}}, L"", L"Caf"},
        {L"e\u0301te\u0301", {{KEY_HOME}, {KEY_DELETE}}, L"", L"te\u0301"},
        // Whoever has the keyboard can type, whatever came before.
        {L"one", {{KEY_DOWN}}, L"d", L"oned"},
        {L"one", {{KEY_ESCAPE}}, L"d", L"oned"},
        {L"one", {{KEY_RETURN}}, L"d", L"oned"},
        {L"one", {{'A', true}, {KEY_BACKSPACE}}, L"two", L"two"},
        {L"one", {{KEY_HOME}, {'X', true}, {KEY_DELETE, false, true}}, L"", L"one"},   // nothing is selected
    };
    for (const CCase& test : CASES)
    {
        // A new field for each case, so that neither caret nor undo steps are carried from one
        // case to the next.
        KxTypedWndPtr<KxEditCtrl> edit = Create(false, test.m_pText);
        for (const CKey& key : test.m_keys)
            edit->ProcessKey(key.m_nKey, key.m_bControl, key.m_bShift);
        Type(*edit.Get(), test.m_pTyped);
        EXPECT_EQ(edit->GetWindowText(), test.m_pResult) << testing::PrintToString(KxString(test.m_pText));
    }
}

// Lines of equal letters put the third column at the same distance from the left in each long
// line, whatever the font.
TEST_F(EditCtrl, HomeEndAndDownStayWithTheirLines)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(true, L"aaaaaa\nx\naaaaaa\nrest");
    edit->ProcessKey(KEY_HOME, true);
    edit->ProcessKey(KEY_RIGHT, true, true);
    // End has to stop at the end of the first line although the selection was already extended by
    // a word. Were the line break selected as well, typing "aaa" would join the first line with
    // "x".
    edit->ProcessKey(KEY_END, false, true);   // something is selected already
    Type(*edit.Get(), L"aaa");
    // The caret stands behind three letters. The line "x" is too short for that, yet the second
    // Down must come out behind the third letter of the line below, so the wanted place has to
    // outlive the short line.
    edit->ProcessKey(KEY_DOWN);
    edit->ProcessKey(KEY_DOWN);
    Type(*edit.Get(), L"!");
    EXPECT_EQ(edit->GetText(false, KxEditCtrl::STORED), L"aaa\nx\naaa!aaa\nrest");
}

// The handler replaces the text after each letter, and the caret must still stand where the next
// letter belongs.
TEST_F(EditCtrl, TypingGoesOnWhenAHandlerSetsTheText)
{
    auto* pEdit = new HandledEdit;
    const KxTypedWndPtr<KxEditCtrl> edit(pEdit);
    pEdit->Create(&m_window);
    m_window.AddControl(pEdit, true);
    edit->SelectAll();   // of a field that never had a text
    edit->InsertText(L"x", false, 0, 0);
    edit->Focus(0);
    // "!" makes the handler empty the field, so what came before it does not matter for the
    // result. Then "one" has to arrive in order: with a caret that went back to the start after
    // each letter it would come out reversed.
    Type(*pEdit, L"yz!one");
    EXPECT_EQ(edit->GetWindowText(), L"ONE");
    edit->ProcessKey(KEY_BACKSPACE);
    edit->EnableWindow(false);
    Type(*pEdit, L"x");
    // All are pressed with Ctrl on a disabled field. 'A' comes before 'X', so that if both still
    // worked the whole text would be cut and the check below would notice.
    for (const int nKey : {int(KEY_BACKSPACE), int(KEY_DELETE), int('A'), int('X'), int('Z')})
        edit->ProcessKey(nKey, true);
    EXPECT_EQ(edit->GetWindowText(), L"ON");
    edit->EnableWindow(true);
    // End also ends a selection that might be left, so the letter is added to "ON" and does not
    // replace it.
    edit->ProcessKey(KEY_END);
    Type(*pEdit, L"e");
    EXPECT_EQ(edit->GetWindowText(), L"ONE");
}

// Each InsertText must be one step for Undo, even where it removes a selection, breaks a line and
// inserts two words at once.
TEST_F(EditCtrl, UndoGoesBackAndForthThroughALongText)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(true, L"");
    KxString text;
    for (int n = 0; n < 200; n++)
        text += FormatString(L"Line number %d of the text\n", n);
    edit->SetText(text, KxEditCtrl::NORMAL, false);
    std::vector<KxString> states{text};
    for (int n = 0; n < 20; n++)
    {
        // The places are 97 apart and the selections 0, 30, 60 and 90 characters long in turn, so
        // n = 1 replaces 97 to 127 and n = 4 only inserts at 388. The text begins with over 5000
        // characters and the last anchor is 1933, so the offsets stay inside it although it
        // shrinks.
        edit->m_selection.m_caret.m_nOffset = n * 97;
        edit->m_selection.m_anchor.m_nOffset = n * 97 + n % 4 * 30;
        edit->InsertText(n % 3 ? L"new\nwords" : L"x", false, 0, 0);
        states.push_back(edit->GetText(false, KxEditCtrl::STORED));
    }
    // There are 21 states for 20 edits. n is lowered before the body runs, so the first Undo is
    // compared with states[19] and the last with states[0].
    for (size_t n = states.size() - 1; n-- > 0;)
    {
        edit->Undo();
        ASSERT_EQ(edit->GetText(false, KxEditCtrl::STORED), states[n]) << "state " << n;
    }
    // Starts at 1, because the first Redo leads from states[0] to states[1]. The first difference
    // ends the test, as the states after it would differ too.
    for (size_t n = 1; n < states.size(); n++)
    {
        edit->Redo();
        ASSERT_EQ(edit->GetText(false, KxEditCtrl::STORED), states[n]) << "state " << n;
    }
}

TEST_F(EditCtrl, RefusesWhatItMayNotHold)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(false, L"abcd");
    edit->m_nMaximumLength = 5;
    // Four of five characters are used, so only the first of the three goes in; what is too long
    // is cut and not refused as a whole.
    edit->InsertText(L"xyz", false, 0, 0);
    EXPECT_EQ(edit->GetWindowText(), L"abcdx");
    edit->SelectAll();
    edit->InsertText(L"123", false, 0, 0);   // takes the place of what is selected
    EXPECT_EQ(edit->GetWindowText(), L"123");
    // A field of one line turns tabs into spaces, and after "123" there is room for two of the
    // three.
    edit->InsertText(L"\t\t\t", false, 0, 0);
    EXPECT_EQ(edit->GetWindowText(), L"123  ");
    // Back to three characters of five, so that the refusal below cannot come from the length.
    edit->SetText(L"123", KxEditCtrl::SILENT, false);

    edit->m_bValidate = true;
    EXPECT_FALSE(edit->InsertText(L"-", false, 0, 0));
    EXPECT_EQ(edit->GetWindowText(), L"123");

    edit->m_nReadOnly = KxEditCtrl::READ_ONLY;
    // With Ctrl these delete words, cut, undo and paste. Shift+Escape follows because it clears a
    // field that may be changed.
    for (const int nKey : {int(KEY_BACKSPACE), int(KEY_DELETE), int('X'), int('Z'), int('V')})
        edit->ProcessKey(nKey, true);
    edit->ProcessKey(KEY_ESCAPE, false, true);
    EXPECT_EQ(edit->GetWindowText(), L"123");
}

TEST_F(EditCtrl, AClickSelectsAllAndADragAPart)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(false, L"hello world");
    KxTypedWndPtr<KxEditCtrl> other = m_window.CreateEditCtrl(L"");
    const auto select = [&](int nDistance)
    {
        // Takes the focus away first, since only a click that brings the focus into the field
        // selects everything. The press and the moves go to the window, which has to pass them on
        // to the field.
        other->Focus(0);
        m_window.OnMouseMove({30 + nDistance, 75});   // a busy program hears of the press when the pointer is there
        m_window.OnLButtonDown({30, 75});
        m_window.OnMouseMove({30 + nDistance, 75});
        m_window.OnLButtonUp({30 + nDistance, 75});
        return edit->GetText(true, KxEditCtrl::PLAIN);
    };
    EXPECT_EQ(select(1), L"hello world");   // no hand is quite still
    const KxString part = select(40);
    // The drag began inside the text, so the part must be shorter than the whole and must not
    // start at its first letter.
    EXPECT_LT(part.GetLength(), 10);
    EXPECT_GT(KxString(L"hello world").Find(part), 0);
}

TEST_F(Desktop, AFieldThatHidesItselfIsThroughWithItsText)
{
    NameWindow window;
    window.Create({}, L"Name", L"Velmora Test Class", STYLE_CAPTION | STYLE_VISIBLE, {10, 10}, {300, 200});
    // Shows the name again, sends the keys and waits until the last of them have arrived in
    // m_next. Only then is m_taken complete. m_first has to stay empty each time, or the focus
    // went back and not on.
    const auto type = [&](const std::string& keys, const KxString& taken, const KxString& next)
    {
        window.m_name->Show(true);
        window.m_name->SetFocus();
        TestScreen::Run("xdotool " + keys);
        EXPECT_TRUE(RunUntil([&] { return window.m_next->GetWindowText() == next; })) << keys;
        EXPECT_EQ(window.m_taken, taken);
        EXPECT_EQ(window.m_first->GetWindowText(), L"");
    };
    window.m_first->SetFocus();
    // xdotool types into whatever window has the focus, so the keys would be lost if they were
    // sent before the X server has given it to this one.
    ASSERT_TRUE(RunUntil([&] { return TestScreen::Run("xdotool getwindowfocus getwindowname") == "Name"; }));
    // The line break inside the quotes is typed as Return. With a delay of 1 ms the letters of
    // "one" follow while the field is still about to hide.
    type("type --delay 1 'hello\none'", L"hello;", L"one");
    // The name still holds its old text, so Ctrl+A comes first. Escape leaves "hello;" as it was,
    // and "two" replaces the "one" in m_next, because a field selects its text when it gets the
    // focus from a neighbour.
    type("key ctrl+a h o Escape t w o", L"hello;", L"two");
    type("key ctrl+a h i Tab s i x", L"hello;hi;", L"six");
    window.DestroyWindow();
}

// A combo box without choices never gets a token.
TEST_F(EditCtrl, AnEmptyFieldHasNothingToCopy)
{
    // No window is made and no text is set, so selecting and copying must cope with a field that
    // holds nothing at all.
    KxEditCtrl edit;
    edit.SelectAll();
    EXPECT_EQ(edit.GetText(true, KxEditCtrl::PLAIN), L"");
}

// Else the next key after a look into another window would replace the whole text.
TEST_F(EditCtrl, KeepsItsCaretWhileAnotherWindowHasTheFocus)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(true, L"one two");
    edit->ProcessKey(KEY_LEFT);
    KxControlsWnd other;
    // The handlers are called by hand, so the focus need not really move. Left has put the caret
    // at 6, and X must land there, before the "o".
    edit->OnKillFocus(&other);
    edit->OnSetFocus(&other);
    edit->InsertText(L"X", false, 0, 0);
    EXPECT_EQ(edit->GetWindowText(), L"one twXo");

    // A field of the same window is another matter: coming back from there selects the whole text,
    // and X replaces it.
    KxTypedWndPtr<KxEditCtrl> beside = m_window.CreateEditCtrl(L"");
    edit->OnKillFocus(beside);
    edit->OnSetFocus(beside);
    edit->InsertText(L"X", false, 0, 0);
    EXPECT_EQ(edit->GetWindowText(), L"X");
}

TEST_F(EditCtrl, ShowsWhatIsSelectedBeforeItsMenuOpens)
{
    class MenuEdit : public KxEditCtrl
    {
    public:
        // Notes the focus at the moment the menu would open. Looking after OnContextMenu has
        // returned would not show which came first.
        void ShowContextMenu(KxPoint /*screen*/) override { m_bSeen = IsFocused(); }
        bool m_bSeen = false;
    };
    const KxTypedWndPtr<MenuEdit> edit = m_window.AddNew<MenuEdit>();
    edit->OnContextMenu(edit, {20, 20});
    EXPECT_TRUE(edit->m_bSeen);
}

TEST_F(EditCtrl, MarkupKeepsItsTagsInOrder)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(true, L"");
    edit->SetMarkupText(L"one <b>two</b> three");
    edit->Focus(0);
    EXPECT_EQ(edit->GetWindowText(), L"one two three");

    // Offsets count the stored text with its tags. "one" stands before the first tag, so 0 to 3
    // covers just that word.
    edit->m_selection.m_caret.m_nOffset = 0;
    edit->m_selection.m_anchor.m_nOffset = 3;
    edit->ToggleItalic();
    EXPECT_EQ(edit->GetText(false, KxEditCtrl::STORED), L"<i>one</i> <b>two</b> three");

    // Only "two" is bold at first, so the first toggle makes everything bold and the second,
    // finding all of it bold, removes it. Tags may nest but not overlap, so the bold closes inside
    // the italic and opens again behind it.
    for (const wchar_t* pFormatted : {L"<i><b>one</b></i><b> two three</b>", L"<i>one</i> two three"})
    {
        edit->SelectAll();
        edit->ToggleBold();
        EXPECT_EQ(edit->GetText(false, KxEditCtrl::STORED), pFormatted);
    }
    edit->MoveCaretToEnd();
    edit->InsertText(L" < 4", false, 0, 0);
    EXPECT_EQ(edit->GetWindowText(), L"one two three < 4");
    // The text seen has 17 characters, so the last three presses meet an empty field and must do
    // no harm.
    for (int n = 0; n < 20; n++)
        edit->ProcessKey(KEY_BACKSPACE);
    EXPECT_EQ(edit->GetWindowText(), L"");
}

TEST_F(EditCtrl, AMaximumLengthCountsWhatIsSeen)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(false, L"");
    edit->m_nMaximumLength = 5;
    // Four characters are seen although eleven are stored, which leaves room for one more.
    edit->SetMarkupText(L"ab<i>cd</i>");
    edit->Focus(0);
    // Caret and anchor are equal, so nothing is selected and the bold is for what is typed next.
    // "<" is stored as four characters but counts as one and fills the field, so ">" is refused.
    edit->m_selection.m_caret.m_nOffset = edit->m_selection.m_anchor.m_nOffset = 2;
    edit->ToggleBold();
    Type(*edit.Get(), L"<>");
    EXPECT_EQ(edit->GetText(false, KxEditCtrl::STORED), L"ab<b>&lt;</b><i>cd</i>");
}

// Where in the text that is seen a place of the mark-up lies.
static int GetVisibleOffset(KxEditCtrl& edit, const KxEditCtrlPosition& position)
{
    KxEditCtrlTagStack tags(&edit);
    // Reads the mark-up up to the position and measures what is seen of it. In "one <b>two</b>"
    // the offset 8 gives "one <b>t", which is seen as "one t", so the answer is 5.
    return edit.GetVisibleText(tags, position.GetTokenText().Left(position.m_nOffset), nullptr).GetLength();
}

// The tags that each character of a text stands in.
static std::vector<std::string> GetFormats(KxEditCtrl& edit)
{
    const KxString markup = edit.GetText(false, KxEditCtrl::STORED);
    KxEditCtrlTagStack tags(&edit);
    KxEditCtrlSymbol symbol;
    wchar_t character;
    std::vector<std::string> formats;
    for (int n = 0; n < markup.GetLength();)
    {
        // The loop has no step of its own: ReadSymbol moves n past what it read and keeps the open
        // tags up to date. A tag yields no character, so "<i>a</i>b" gives "i" and "". As "b" is
        // put before "i", the order in which tags nest makes no difference.
        edit.ReadSymbol(tags, markup, n, character, symbol);
        if (character)
            formats.push_back(std::string(tags.FindOpenTag(L"b") >= 0 ? "b" : "") +
                              (tags.FindOpenTag(L"i") >= 0 ? "i" : ""));
    }
    return formats;
}

// Tags between the characters must not be felt: a plain field is the model.
TEST_F(EditCtrl, MarkupAnswersKeysAsPlainTextDoes)
{
    const int KEYS[] = {KEY_LEFT, KEY_RIGHT, KEY_BACKSPACE, KEY_DELETE, KEY_HOME, KEY_END};
    const wchar_t* const TEXTS[] = {L"x", L" ", L"<", L"&", L"ab", L"\n"};
    const wchar_t* const TAGS[] = {L"b", L"i"};
    std::mt19937 random(1);
    const auto below = [&random](int n) { return int(random() % unsigned(n)); };
    for (int nRound = 0; nRound < 8; nRound++)
    {
        KxTypedWndPtr<KxEditCtrl> plain = Create(true, L"one two & three");
        KxTypedWndPtr<KxEditCtrl> markup = Create(true, L"");
        // Set before the text, which is thus taken in as mark-up.
        markup->m_bMarkup = true;
        markup->SetText(L"one two & three", KxEditCtrl::SILENT, false);
        markup->MoveCaretToEnd();
        for (KxEditCtrl* pEdit : {plain.Get(), markup.Get()})
            pEdit->SetWindowPos({0, 0, 2000, 150}, 0, {});   // wide letters would wrap elsewhere
        for (int n = 0; n < 100; n++)
        {
            const KxString before = markup->GetText(false, KxEditCtrl::STORED);
            // Half of the steps press a key, a quarter insert a text and a quarter apply a tag.
            // All choices are drawn before the loop over both fields, so both get the same.
            const int nAction = below(4);
            const int nKey = KEYS[below(6)];
            const bool bControl = below(3) == 0;
            const bool bShift = nKey != KEY_DELETE && below(3) == 0;
            const wchar_t* pText = TEXTS[below(6)];
            for (KxEditCtrl* pEdit : {plain.Get(), markup.Get()})
                if (nAction < 2)
                    pEdit->ProcessKey(nKey, bControl, bShift);
                else if (nAction == 2)
                    pEdit->InsertText(pText, false, 0, 0);
            KxEditCtrlSelection& selection = markup->m_selection;
            if (nAction == 3)
            {
                std::vector<std::string> formats = GetFormats(*markup.Get());
                // Only the marked-up field gets the tag. New tags shift its offsets, so the
                // selection of the plain one is set anew from what is seen, and both go on from
                // the same place.
                markup->ApplyTag(KxEditCtrlTag(TAGS[below(2)]));
                plain->m_selection.m_caret.m_nOffset = GetVisibleOffset(*markup.Get(), selection.m_caret);
                plain->m_selection.m_anchor.m_nOffset = GetVisibleOffset(*markup.Get(), selection.m_anchor);
                const int nStart = plain->m_selection.GetStart().m_nOffset;
                const int nEnd = plain->m_selection.GetEnd().m_nOffset;
                std::vector<std::string> changed = GetFormats(*markup.Get());
                // A tag does not change which characters are seen, so the same range fits both
                // lists. Without a selection nothing is erased and all formats must be as before.
                for (std::vector<std::string>* pFormats : {&formats, &changed})
                    pFormats->erase(pFormats->begin() + nStart, pFormats->begin() + nEnd);
                ASSERT_EQ(changed, formats) << testing::PrintToString(before);   // outside the selection
            }
            ASSERT_EQ(markup->GetWindowText(), plain->GetWindowText()) << testing::PrintToString(before);
            ASSERT_EQ(GetVisibleOffset(*markup.Get(), selection.m_caret), plain->m_selection.m_caret.m_nOffset)
                << testing::PrintToString(before);
        }
    }
}

TEST_F(EditCtrl, MarksAWordOnlyWhileItIsWrong)
{
    // Accepts one word and no other, so the test decides at each moment which text is right.
    struct CChecker : ISpellChecker
    {
        void SetCallback(int, ISpellCheckerCallback*) override {}
        bool Check(const wchar_t* pWord, wchar_t**, bool, bool) override { return KxString(pWord) == m_accepted; }
        KxString m_accepted = L"wrong";
    };
    KxTypedWndPtr<KxEditCtrl> edit = Create(true, L"wrng");
    auto* pChecker = new CChecker;
    edit->m_pSpellChecker.Own(pChecker);
    edit->Redraw();
    // The check is done some time after the edit, so events are handled until the flags fit. They
    // must fit exactly: SPELLING_CHECKED is part of both values, so a word not yet looked at does
    // not pass for a right one.
    const auto isShownAs = [&](unsigned nFlags)
    { return RunUntil([&] { return edit->m_layout.m_pieces[0].m_nFlags == nFlags; }); };
    constexpr unsigned RIGHT_WORD = KxEditCtrlTextDrawPiece::SPELLING_CHECKED;
    constexpr unsigned WRONG_WORD = RIGHT_WORD | KxEditCtrlTextDrawPiece::MISSPELLED;
    EXPECT_TRUE(isShownAs(WRONG_WORD));
    // Two steps back from the end of "wrng" lie between "r" and "n", where the "o" makes it
    // "wrong".
    edit->ProcessKey(KEY_LEFT);
    edit->ProcessKey(KEY_LEFT);
    edit->InsertText(L"o", false, 0, 0);
    EXPECT_TRUE(isShownAs(RIGHT_WORD));
    // The text stays the same and only the checker changes its mind, so the field must not keep
    // its earlier answer.
    pChecker->m_accepted = L"other";
    edit->OnSpellCheckerChanged();
    EXPECT_TRUE(isShownAs(WRONG_WORD));
}

// Or links and wrong words would answer the pointer in some places only.
TEST_F(EditCtrl, APointHitsTheLetterThatIsThere)
{
    KxTypedWndPtr<KxEditCtrl> edit = Create(false, L"Wild milk");
    const KxEditCtrlLayout& layout = edit->m_layout;
    for (int nPiece = 0; nPiece < int(layout.m_pieces.size()); nPiece++)
    {
        const KxEditCtrlTextDrawPiece& piece = layout.m_pieces[size_t(nPiece)];
        // A piece owns the pixels from its left edge up to, but not including, its right edge;
        // that one belongs to its neighbour.
        for (int x = piece.m_nX; x < piece.GetRight(); x++)
        {
            KxEditCtrlPosition position(edit.Get());
            EXPECT_TRUE(position.SetToPieceAt({x, layout.m_lines[0].top}));
            EXPECT_EQ(position.m_nPiece, nPiece) << "at " << x;
        }
    }
}

// What an edit changes in a long text is laid out alone; the result must be that of a layout of everything.
TEST_F(EditCtrl, LayoutAfterAnEditIsThatOfTheWholeText)
{
    std::mt19937 random(7);
    const auto below = [&random](int n) { return int(random() % unsigned(n)); };
    const KxString PARTS[] = {L"a", L" ", L"\n", L"word ", L"a longer part, which wraps\nin between ", L"\n\n"};
    KxTypedWndPtr<KxEditCtrl> edited = Create(true, L"first\nsecond");
    for (int n = 0; n < 300; n++)
    {
        const int nLength = edited->GetText(false, KxEditCtrl::STORED).GetLength();
        // Any place will do, the end included. The anchor lies up to 8 further on and is held to
        // the end of the text: with a length of 12, a caret at 10 and 8 more it is 12.
        edited->m_selection.m_caret.m_nOffset = below(nLength + 1);
        edited->m_selection.m_anchor.m_nOffset = std::min(nLength, edited->m_selection.m_caret.m_nOffset + below(9));
        if (below(3) == 0)
            edited->Delete();
        else
            edited->InsertText(PARTS[below(int(std::size(PARTS)))], false, 0, 0);

        // A second layout of the same field, built from nothing for the same rectangle. The
        // field's own layout has been carried on through all edits so far, so an error that one of
        // them left is found at that step.
        KxEditCtrlLayout whole(edited.Get());
        whole.LayoutAll(edited->GetTextRect());
        const KxEditCtrlLayout& layout = edited->m_layout;
        ASSERT_EQ(layout.m_lines, whole.m_lines) << "after edit " << n;
        // Must come before the loop, which uses the index of one list for the other.
        ASSERT_EQ(layout.m_pieces.size(), whole.m_pieces.size());
        for (size_t nPiece = 0; nPiece < whole.m_pieces.size(); nPiece++)
        {
            const KxEditCtrlTextDrawPiece& a = layout.m_pieces[nPiece];
            const KxEditCtrlTextDrawPiece& b = whole.m_pieces[nPiece];
            ASSERT_TRUE(a.m_character == b.m_character && a.m_nIndex == b.m_nIndex && a.m_nLine == b.m_nLine &&
                        a.m_nX == b.m_nX)
                << "piece " << nPiece << " after edit " << n;
        }
    }
}

// Only what an edit changes is painted; the result must be that of painting everything.
TEST_F(EditCtrl, PaintsWhatAnEditChanges)
{
    const auto getPicture = [this]
    {
        Display* pDisplay = KxTools::GetDisplayService()->GetDisplay(0);
        KxNativeEvent event;
        const auto process = [&]
        {
            m_window.m_bPainted = false;
            KxWndTools::ProcessEvent(event);
        };
        // XSync waits until the server has answered all requests, so the events they cause are in
        // the queue when XPending counts. It is repeated after each event, because handling one
        // may cause others.
        for (XSync(pDisplay, 0); XPending(pDisplay) > 0; XSync(pDisplay, 0))
            process();
        // What they asked for is painted when no timer and no message is left either.
        for (int n = 0; n < 3 && !m_window.m_bPainted; n++)
            process();
        // The pixels are copied, as the buffer is painted over the next time. They are those of
        // the whole window, so paint that strays out of the field is found too.
        KxImagePixels pixels;
        m_window.GetDrawBuffer()->GetImage()->BeginPixels(&pixels);
        return std::vector<uint32_t>(pixels.m_pPixels, pixels.m_pPixels + pixels.m_nWidth * pixels.m_nHeight);
    };
    std::mt19937 random(5);
    const auto below = [&random](int n) { return int(random() % unsigned(n)); };
    const KxString PARTS[] = {L"a", L"word ", L"\n", L"a longer part, which wraps\nin between ", L"\n\n"};
    KxTypedWndPtr<KxEditCtrl> edit = Create(true, L"first\nsecond\nthird\nfourth");
    // The focus arrives as an event of its own. Were it to come later, it could change the picture
    // between two that are compared.
    ASSERT_TRUE(RunUntil([&] { return edit->IsFocused(); }));
    for (int n = 0; n < 100; n++)
    {
        const int nLength = edit->GetText(false, KxEditCtrl::STORED).GetLength();
        if (below(4) == 0)
        {
            edit->m_selection.m_caret.m_nOffset = below(nLength + 1);
            edit->m_selection.m_anchor.m_nOffset = std::min(nLength, edit->m_selection.m_caret.m_nOffset + below(30));
            // The selection was set behind the field's back, so the picture is brought up to date
            // here. Otherwise the check below would blame the edit for it.
            edit->Redraw();
            getPicture();
        }
        // One in eight is Undo, one Delete, two Backspace and one puts the selected text back with
        // an "x" behind it; the other three insert one of the PARTS.
        const int nWhat = below(8);
        if (nWhat == 0)
            edit->Undo();
        else if (nWhat < 4)
            edit->ProcessKey(nWhat == 1 ? int(KEY_DELETE) : int(KEY_BACKSPACE));
        else if (nWhat == 4)   // what was selected stands there again, but is not selected
            edit->InsertText(edit->GetText(true, KxEditCtrl::STORED) + L"x", false, 0, 0);
        else
            edit->InsertText(PARTS[below(int(std::size(PARTS)))], false, 0, 0);
        edit->KillTimer(2);   // the caret does not blink
        const std::vector<uint32_t> picture = getPicture();
        edit->KillTimer(2);   // painting may have started it again
        // Asks for everything to be painted without changing the text. A pixel that differs is one
        // the edit should have painted.
        edit->Redraw();
        ASSERT_TRUE(picture == getPicture()) << "after edit " << n;
    }
}

TEST(EditField, IsWorkedByPointerKeysAndClipboard)
{
    const TemporaryHome home;
    const TestScreen screen;
    GalleryProgram gallery("edit");
    // Copying goes through another program and takes time, so the clipboard is read until it fits.
    // All of the text stays selected afterwards, and what is typed or pasted next replaces it.
    const auto copied = [](const char* pText)
    {
        TestScreen::Run("xdotool key ctrl+a ctrl+c");
        return WaitFor([pText] { return TestScreen::Run("xclip -selection clipboard -o") == pText; });
    };
    gallery.Click("Line");
    TestScreen::Run("xdotool type 'typed'");
    EXPECT_TRUE(copied("typed")) << gallery.GetOutput();
    // How many letters a second yields depends on the system, so only the first three are checked.
    TestScreen::Run("xdotool key ctrl+a keydown x sleep 1 keyup x key ctrl+a ctrl+c");   // a held key repeats
    EXPECT_TRUE(WaitFor([] { return TestScreen::Run("xclip -selection clipboard -o").starts_with("xxx"); }));
    // A held letter offers its accents, and whoever goes on typing wants none.
    TestScreen::Run("xdotool key ctrl+a keydown a sleep 1 keyup a type bcd");
    EXPECT_TRUE(copied("abcd")) << gallery.GetOutput();
    TestScreen::Run("xdotool key ctrl+a type 'bc'");
    // The held letter makes "bca", BackSpace takes back just that letter, and Left goes before the
    // "c", where "d" is typed.
    TestScreen::Run("xdotool keydown a sleep 1 keyup a key BackSpace Left type d");
    EXPECT_TRUE(copied("bdc")) << gallery.GetOutput();
    // printf turns the escapes into a carriage return and a line feed, and a field of one line
    // must take the pair as a single ";". xclip stays behind to serve the clipboard, so its output
    // is sent away lest it keep the pipe open.
    TestScreen::Run("printf 'Gr\u00fc\u00dfe \U0001F600\\r\\nsecond' | xclip -selection clipboard -i >/dev/null");
    TestScreen::Run("xdotool key ctrl+v");
    EXPECT_TRUE(copied("Gr\u00fc\u00dfe \U0001F600;second")) << gallery.GetOutput();

    gallery.Click("Password");
    TestScreen::Run("xdotool key ctrl+a ctrl+c");
    EXPECT_EQ(TestScreen::Run("xclip -selection clipboard -o"), "Gr\u00fc\u00dfe \U0001F600;second");   // as before
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}

TEST(DropDownList, LeavesATypedTextAsItIsAndLetsTabMoveOn)
{
    const TemporaryHome home;
    const TestScreen screen;
    GalleryProgram gallery("editors");
    gallery.Click("Combo");
    // Empty parts are left out of the values, which makes three of them, but the text in the field
    // must stay as it was typed. That is checked further down.
    TestScreen::Run("xdotool key ctrl+a type 'a;b;;c;'");
    EXPECT_TRUE(gallery.WaitForLine("editor Combo 3 0 0 a;b;c")) << gallery.GetOutput();
    for (const char* pKey : {"shift+Down", "alt+Down"})   // without them the key is for who owns the editor
    {
        TestScreen::Run(std::string("xdotool key ") + pKey);
        EXPECT_TRUE(TestScreen::WaitForMenu()) << pKey;
        TestScreen::Run("xdotool key Escape");
        EXPECT_TRUE(WaitFor([] { return TestScreen::GetMenus().empty(); }));
    }
    // Ctrl+A and Ctrl+C are sent again with each try, since the field may not have the keyboard
    // back right after the menu has closed.
    EXPECT_TRUE(WaitFor(
        []
        {
            TestScreen::Run("xdotool key ctrl+a ctrl+c");
            return TestScreen::Run("xclip -selection clipboard -o") == "a;b;;c;";
        }));
    gallery.Click("DropDownList");
    EXPECT_TRUE(TestScreen::WaitForMenu());
    // The list is open and has the keys, yet Tab must get through to the owner of the editor,
    // which prints the line awaited here.
    TestScreen::Run("xdotool key Tab");
    EXPECT_TRUE(gallery.WaitForLine("editor DropDownList 0 65289 ")) << gallery.GetOutput();
    EXPECT_EQ(gallery.End(), 0) << gallery.GetOutput();
}
