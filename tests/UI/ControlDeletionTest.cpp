/*
 * Deletes a control, the control around it or the whole window in the middle of a notification,
 * for many kinds of controls and at each notification in turn. A Case names a control, builds it
 * inside an Owner and lists the user's steps. User plays them from a timer, and the Owner reports
 * the codes it hears back to User, which removes the victim when the count reaches the chosen
 * number. Try runs one such user on a window that is kept between runs unless it was the victim.
 * The test raises the number until the steps end before it is reached.
 */
#include "KxCoreLib/UI/KxCmdTarget.h"
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/CUniversalEditCtrl.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"
#include "KxCoreLib/UI/controls/KxTabCtrl.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "tests/UI/Desktop.h"

#include <functional>
#include <set>
#include <vector>

namespace
{
// NOBODY goes with notification number 0, which is never reached because counting starts at 1.
enum Victim
{
    NOBODY,
    CONTROL,
    OWNER,    // the control around it
    WINDOW,   // around both
};

// What the user does, and the notification that must come before the next step.
struct Step
{
    // These share m_nInput with the key symbols. Printable keys start at 0x20, so the small
    // numbers here cannot be mistaken for one.
    enum Input : uint32_t
    {
        WAIT,
        CLICK,
        MIDDLE_CLICK,
        RIGHT_CLICK,
        LEAVE,       // for another control
        DROP_DOWN,   // waits until there is one, with the focus
        SUGGESTED,   // waits for suggestions
    };

    uint32_t m_nInput;   // or a key
    // With 0 the step waits for nothing and is over at the next tick of the timer.
    uint32_t m_nCode = 0;
    KxPoint m_point{20, 10};
};

// Hears the control that is inside.
class Owner : public KxControlWnd, public IUniversalEditNotification
{
public:
    // Only these codes are listened to, so another one would neither count nor delete anything.
    static constexpr uint32_t CODES[] = {11, 12, 13, 20, 21, 22, 23, 24, 70, 80, 81, 82, 83, 84, 1000, 1001, 1002};
    // Keeps both kinds apart in one set and one story: code 3 of an editor becomes 10003, well
    // above the 1002 that ends CODES.
    static constexpr uint32_t EDITOR = 10000;   // added to the codes of a universal edit

    explicit Owner(std::function<void(uint32_t)> onNotify) : m_onNotify(std::move(onNotify)) {}

    // Returns the control with its own type, so that a factory can subscribe and go on in one
    // expression.
    template <class T>
    T* Hear(T* pControl)
    {
        for (const uint32_t nCode : CODES)
            pControl->AddNotifyCallback(this, nCode, &Owner::OnNotify);
        return pControl;
    }
    bool OnEditNotification(CUniversalEditCtrl* /*pEditor*/, int nCode, int /*nKey*/) override
    {
        // The callback may take away this Owner and the editor, so neither is used after it.
        m_onNotify(EDITOR + uint32_t(nCode));
        return false;
    }

private:
    void OnNotify(KxCallbackParams& params) { m_onNotify(params.m_nCode); }

    std::function<void(uint32_t)> m_onNotify;
};

struct Case
{
    // GoogleTest finds this by its name and prints the case by name; otherwise it would show the
    // bytes of the struct.
    friend void PrintTo(const Case& test, std::ostream* pStream) { *pStream << test.m_pName; }

    const char* m_pName;
    // Builds the control inside the given owner and returns what goes when the victim is CONTROL.
    std::function<KxWnd*(Owner*)> m_make;
    std::vector<Step> m_steps;
};

// A control in a window, and a user who works it step by step, also while a drop-down runs a loop of its own. The
// victim goes in the nth notification.
class User : public KxCmdTarget
{
public:
    User(const KxTypedWndPtr<KxControlsWnd>& window, const KxWndPtr& other, const Case& test, Victim victim,
         int nNotification)
        : m_case(test), m_victim(victim), m_nNotification(nNotification), m_window(window), m_other(other)
    {
        auto* pOwner = new Owner([this](uint32_t nCode) { OnNotify(nCode); });
        m_owner = pOwner;
        pOwner->Create(m_window);
        m_window->AddControl(pOwner, true);
        m_control = test.m_make(pOwner);
        pOwner->SetWindowPos({0, 0, 400, 240}, 0, {});
        m_control->SetWindowPos({0, 0, 300, 28}, 0, {});
        // The focus starts on the other field, so that the first click has to bring it to the
        // control.
        m_other->SetFocus();
        // The timer ticks in whichever event loop is running, so steps also go on while a
        // drop-down has its own.
        SetTimer(1, 1);
    }
    ~User() override
    {
        KillTimer(1);
        // The window is used again by the next run, so an owner that survived must leave it.
        if (m_owner)
            m_window->RemoveControl(m_owner, true);
    }

    bool IsDone() const { return m_nStep == m_case.m_steps.size() || IsVictimGone(); }
    // Stays true once the victim went, even if more notifications come; with number 0 it is never
    // true.
    bool IsVictimGone() const { return m_nNotification > 0 && m_nHeard >= m_nNotification; }
    const std::string& GetStory() const { return m_story; }

private:
    void OnNotify(uint32_t nCode)
    {
        m_story += ' ' + std::to_string(nCode);
        m_codes.insert(nCode);
        // Only an exact match deletes, so it happens once: with 3, the third notification removes
        // the victim and a fourth is merely counted.
        if (++m_nHeard != m_nNotification)
            return;
        if (m_victim == CONTROL)
            m_owner->RemoveControl(m_control, true);
        else if (m_victim == OWNER)
            m_window->RemoveControl(m_owner, true);
        else
        {
            m_window->DestroyWindow();
            delete m_window.Get();
        }
    }

    // Takes the next step when the one before it has shown its effect.
    void OnTimer(uint32_t /*nId*/) override
    {
        // Ticks may still come after the victim went or the last step ended, and then there is no
        // step to read.
        if (IsDone())
            return;
        const Step& step = m_case.m_steps[m_nStep];
        if (!m_bTaken)
        {
            const KxWndPtr focus = GetFocusWindow();
            // A drop-down counts as open when the focus is in a top-level window other than the
            // one under test.
            if (step.m_nInput == Step::DROP_DOWN && !(focus && focus->GetTopLevelWindow().Get() != m_window.Get()))
                return;
            // The cast needs a KxEditCtrl, so SUGGESTED may stand only in cases that make one.
            if (step.m_nInput == Step::SUGGESTED &&
                !static_cast<KxEditCtrl*>(m_control.Get())->IsSuggestionShown(false))
                return;
            // Set before the input is given, because Take may enter a nested loop whose ticks come
            // back here and would take the same step again.
            m_bTaken = true;
            // Codes are cleared before the input, as it may notify at once. WAIT keeps them: after
            // {'a', 20} the code 21 may have come along with 20, and {WAIT, 21} must still find
            // it.
            if (step.m_nInput != Step::WAIT)
                m_codes.clear();
            Take(step);
            return;
        }
        // Checked again at each tick; the time limit of RunUntil in Try ends a wait for a code
        // that never comes.
        if (step.m_nCode != 0 && !m_codes.contains(step.m_nCode))
            return;
        m_bTaken = false;
        m_nStep++;
    }

    void Take(const Step& step)
    {
        // A click answered by code 11 reads as " [1] 11" in the story.
        m_story += " [" + std::to_string(step.m_nInput) + ']';
        const KxWndPtr window = m_control->GetNativeParent(true);   // both begin where the control does
        switch (step.m_nInput)
        {
        case Step::WAIT:
        case Step::DROP_DOWN:
        case Step::SUGGESTED:
            break;
        case Step::CLICK:
            window->OnMouseMove(step.m_point);
            window->OnLButtonDown(step.m_point);
            // The press may already have taken the window away, and then there is nothing to
            // release the button on.
            if (window)
                window->OnLButtonUp(step.m_point);
            break;
        case Step::MIDDLE_CLICK:
            window->OnMButtonDown(step.m_point);
            window->OnMButtonUp(step.m_point);
            break;
        case Step::RIGHT_CLICK:
            window->OnRButtonDown(step.m_point);
            window->OnRButtonUp(step.m_point);
            break;
        case Step::LEAVE:
            m_other->SetFocus();
            break;
        default:
            // Keys take the way through the X server to whatever has the focus, which may be a
            // drop-down, while clicks call the handlers directly.
            TestScreen::Run(std::string("xdotool key ") + XKeysymToString(step.m_nInput));
        }
    }

    const Case& m_case;
    const Victim m_victim;
    const int m_nNotification;
    KxTypedWndPtr<KxControlsWnd> m_window;
    KxTypedWndPtr<Owner> m_owner;
    KxWndPtr m_control;
    KxWndPtr m_other;
    size_t m_nStep = 0;
    bool m_bTaken = false;        // the step
    std::set<uint32_t> m_codes;   // heard since
    // Counts repeated codes too, which the set above cannot.
    int m_nHeard = 0;
    std::string m_story;   // inputs in brackets and the codes that came, for who reads a failure
};

class ControlDeletion : public Desktop, public testing::WithParamInterface<Case>
{
protected:
    ~ControlDeletion() override
    {
        if (m_window)
            m_window->DestroyWindow();
        // After a run that removed the window the pointer is empty, and deleting null does
        // nothing.
        delete m_window.Get();
    }

    void MakeWindow()
    {
        auto* pWindow = new KxControlsWnd;
        m_window = pWindow;
        pWindow->CreateEx(0, L"ControlDeletion", L"", STYLE_POPUP, {100, 100, 500, 400}, {});
        m_other = pWindow->CreateEditCtrl(L"").Get();
        // Lies below the owner, which User makes 240 high, so the two do not overlap.
        m_other->SetWindowPos({10, 260, 200, 290}, 0, {});
        pWindow->SetWindowPos({100, 100, 500, 400}, POS_SHOW, {});
        m_other->SetFocus();
    }

    // The window manager may still be busy with a window or a drop-down that went, and leave the keyboard with nobody.
    void WaitForKeyboard()
    {
        const std::string window = std::to_string(m_window.GetHandle());
        const auto isActive = [&]
        { return m_other->IsFocused() && TestScreen::Run("xdotool getactivewindow") == window; };
        // Each try waits 300 ms longer than the last, from 300 to 3000, which makes 16.5 seconds
        // at most before it fails.
        for (int nTry = 0; nTry < 10; nTry++)
        {
            m_other->SetFocus();
            if (RunUntil(isActive, std::chrono::milliseconds(300 * (nTry + 1))))
                return;
            TestScreen::Run("xdotool windowactivate " + window);
        }
        FAIL() << "the window did not get the keyboard";
    }

    // Whether the victim went, as there were so many notifications.
    bool Try(Victim victim, int nNotification)
    {
        // The window is missing at the first run and after each run in which it was the victim.
        if (!m_window)
            MakeWindow();
        WaitForKeyboard();
        User user(m_window, m_other, GetParam(), victim, nNotification);
        EXPECT_TRUE(RunUntil([&] { return user.IsDone(); })) << user.GetStory();
        // False means that the steps ended with fewer notifications than the number asked for,
        // which ends the loop of the test.
        return user.IsVictimGone();
    }

    KxTypedWndPtr<KxControlsWnd> m_window;
    KxWndPtr m_other;
};
}   // namespace

static void SetChoices(KxComboBox& combo)
{
    for (const wchar_t* pChoice : {L"One", L"Two", L"Three"})
        combo.AddChoice(pChoice, pChoice);
}

static KxWnd* MakeEditor(Owner* pOwner, int nKind)
{
    auto* pEditor = new CUniversalEditCtrl();
    pEditor->CreateEditor(nKind, pOwner);
    pOwner->AddControl(pEditor, true);
    KxStringArray choices;
    choices.Split(L"One|Two|Three", L"|");
    pEditor->SetValue(L"Two", &choices);
    // Comes last, so that nothing announced while the value is set counts as a notification of the
    // user's steps.
    pEditor->SetNotification(pOwner);
    return pEditor;
}

static KxWnd* MakeFilename(Owner* pOwner, int nMode)
{
    const auto field = pOwner->CreateFilenameWnd(L"/usr/", nMode, L"");
    // Listens to the text window inside but returns the whole field, so CONTROL removes the field
    // while a part of it is still notifying.
    pOwner->Hear(static_cast<KxCallbackWnd*>(field->GetTextWindow().Get()));
    return field.Get();
}

namespace
{
class SuggestingEdit : public KxEditCtrl
{
public:
    SuggestingEdit() { m_bSuggestions = true; }
    // Offers the same three whatever was typed.
    bool GetAutoCompleteList(KxStringArray& candidates) override
    {
        candidates.Split(L"One|Two|Three", L"|");
        return true;
    }
};
constexpr uint32_t EDITOR = Owner::EDITOR;
}   // namespace

// Each step is an input, the code to wait for and perhaps a point. {'a', 20} types a letter and
// goes on once 20 was heard, while {KEY_DOWN} goes on at the next tick. The steps build on each
// other: without DROP_DOWN or SUGGESTED, the key after it could reach the field before the list is
// there.
static const Case CASES[] = {
    {"EditField",
     [](Owner* pOwner)
     {
         KxEditCtrl* pEdit = pOwner->Hear(pOwner->CreateEditCtrl(L"").Get());
         pEdit->m_bEnterNotifies = true;
         return pEdit;
     },
     {{Step::CLICK},
      {'a', 20},
      {Step::WAIT, 21},
      {KEY_RETURN, 1000},
      {KEY_BACKSPACE, 20},
      {Step::LEAVE, 1002},
      {Step::CLICK},
      {KEY_ESCAPE, 1001}}},
    {"Suggestions",
     [](Owner* pOwner)
     {
         auto* pEdit = new SuggestingEdit;
         pEdit->Create(pOwner);
         pOwner->AddControl(pEdit, true);
         return pOwner->Hear(pEdit);
     },
     {{Step::CLICK}, {'t', 20}, {Step::SUGGESTED}, {KEY_DOWN}, {KEY_RETURN, 24}, {'t', 20}, {Step::LEAVE, 1002}}},
    {"ComboBox",
     [](Owner* pOwner)
     {
         KxComboBox* pCombo = pOwner->Hear(pOwner->CreateComboBox(false).Get());
         SetChoices(*pCombo);
         return pCombo;
     },
     {{Step::CLICK},
      {'a', 20},
      {KEY_RETURN, 1000},
      {KEY_DOWN, 11},
      {Step::DROP_DOWN},
      {KEY_DOWN},
      {KEY_RETURN, 13},
      {Step::LEAVE, 1002}}},
    {"DropDownList",
     [](Owner* pOwner)
     {
         KxComboBox* pCombo = pOwner->Hear(pOwner->CreateComboBox(true).Get());
         SetChoices(*pCombo);
         return pCombo;
     },
     {{Step::CLICK, 11}, {Step::DROP_DOWN}, {KEY_DOWN}, {KEY_RETURN, 1000}, {Step::LEAVE, 1002}}},
    {"FileName",
     [](Owner* pOwner) { return MakeFilename(pOwner, KxFilenameWnd::CHOOSE_FOLDER); },
     {{Step::CLICK}, {KEY_END}, {'s', 20}, {Step::LEAVE, 1002}}},
    {"FileNameWithHistory",
     [](Owner* pOwner) { return MakeFilename(pOwner, KxFilenameWnd::CHOOSE_FOLDER_WITH_HISTORY); },
     {{Step::CLICK}, {KEY_DOWN, 11}, {Step::DROP_DOWN}, {KEY_ESCAPE, 13}, {Step::LEAVE, 1002}}},
    {"Tabs",
     [](Owner* pOwner)
     {
         KxTabCtrl* pTabs = pOwner->Hear(pOwner->CreateTabCtrl(KxTabCtrl::PLAIN_TABS).Get());
         for (const wchar_t* pText : {L"First", L"Second"})
         {
             auto* pTab = new KxTabCtrlTab(pText);
             pTab->m_bCloseButton = true;
             pTabs->InsertTab(pTab, pTabs->GetTabCount());
         }
         return pTabs;
     },
     {{Step::CLICK, 80, {120, 10}}, {Step::MIDDLE_CLICK, 84}, {Step::RIGHT_CLICK, 83}}},
    {"CellEditor",
     [](Owner* pOwner) { return MakeEditor(pOwner, CUniversalEditCtrl::EDIT); },
     {{Step::CLICK},
      {'a', EDITOR + 3},
      {KEY_TAB, EDITOR},
      {Step::CLICK},
      {KEY_RETURN, EDITOR + 1},
      {KEY_ESCAPE, EDITOR + 1},
      {Step::LEAVE, EDITOR + 2}}},
    {"CellEditorWithList",
     [](Owner* pOwner) { return MakeEditor(pOwner, CUniversalEditCtrl::DROP_DOWN_LIST); },
     {{Step::CLICK, EDITOR + 4}, {Step::DROP_DOWN}, {KEY_UP}, {KEY_RETURN, EDITOR + 1}}},
    {"CellListEditor",
     [](Owner* pOwner) { return MakeEditor(pOwner, CUniversalEditCtrl::LIST_EDITOR); },
     {{Step::CLICK}, {KEY_RETURN, EDITOR + 1}, {KEY_ESCAPE, EDITOR + 1}, {Step::LEAVE, EDITOR + 2}}},
    {"CellCheckBox",
     [](Owner* pOwner) { return MakeEditor(pOwner, CUniversalEditCtrl::CHECK_BOX); },
     {{Step::CLICK, EDITOR + 3}, {KEY_RETURN, EDITOR + 1}, {KEY_ESCAPE, EDITOR + 1}, {Step::LEAVE, EDITOR + 2}}},
};

// The names become part of the test names, so they must be unique and made of letters, digits or
// underscores.
INSTANTIATE_TEST_SUITE_P(, ControlDeletion, testing::ValuesIn(CASES),
                         [](const auto& test) { return std::string(test.param.m_pName); });

TEST_P(ControlDeletion, MayHappenInEachNotification)
{
    // Plays all steps once without a deletion; if that fails already, the loop below does not
    // start.
    Try(NOBODY, 0);
    const Victim VICTIMS[] = {CONTROL, OWNER, WINDOW};
    // Starts over for each n, with the victims in turn: the owner at 1, the window at 2, the
    // control at 3, the owner again at 4.
    for (int n = 1; !HasFailure() && Try(VICTIMS[n % 3], n); n++)   // all three each time would take a minute
        ;
}
