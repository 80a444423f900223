/*
 * Times opening a window with thirty controls, repainting a large one and inserting a letter into
 * a text, once with KxCoreLib and once with FLTK. Window is the common ground: its constructor
 * sets up the TestScreen and the app, and WaitForPaint ends a measured step after OnDraw has run
 * on a viewable window. The FLTK cases also make a Window, ahead of any FLTK object, for the sake
 * of that set-up. Their steps end with XSync too, so both sides wait for the X server.
 */
#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "tests/UI/Screen.h"

#include <FL/Fl.H>
#include <FL/Fl_Box.H>
#include <FL/Fl_Button.H>
#include <FL/Fl_Check_Button.H>
#include <FL/Fl_Double_Window.H>
#include <FL/Fl_Text_Buffer.H>
#include <FL/Fl_Text_Editor.H>
#include <FL/x.H>
#include <benchmark/benchmark.h>

// Windows on a screen of their own: how long until one stands painted, a full repaint, and a typed letter.
namespace
{

constexpr int CONTROLS = 30;
constexpr const char* PARAGRAPH = "A line of text as people write it, neither long nor short.\n";

// Until all of the window was painted on the screen once more, and the X server is through with it.
class Window : public KxControlsWnd
{
public:
    // The two statics are made by the first Window and in this order, screen before app. The
    // screen is held by a pointer that is not deleted, so it is still there when static objects
    // are destroyed at exit.
    Window(int nWidth, int nHeight)
    {
        [[maybe_unused]] static const TestScreen* const pScreen = new TestScreen;   // libraries still say goodbye to it
        static KxApp app;
        KxTools::LoadToolsLibrary();
        Create({}, L"Bench", L"Velmora Bench Class", STYLE_POPUP | STYLE_VISIBLE, {0, 0}, {nWidth, nHeight});
    }
    // Done here and not left to the base class: while this body runs, a call of OnDraw still
    // reaches this class and finds its two flags.
    ~Window() override { DestroyWindow(); }

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override
    {
        XWindowAttributes attributes;
        m_bOnScreen =   // asked until it is: each question takes a part of the time of a paint
            m_bOnScreen ||
            (XGetWindowAttributes(KxTools::GetDisplayService()->GetDisplay(0), GetHandle(), &attributes) != 0 &&
             attributes.map_state == IsViewable);
        // A paint that comes before the window is viewable leaves the flag down, so WaitForPaint
        // goes on waiting for one that reaches the screen.
        m_bPainted = m_bOnScreen;
        return KxControlsWnd::OnDraw(pBuffer, rect, pointer);
    }
    // Lowers the flag first, so a paint from before the call does not count. One must still be
    // due, after creation, Redraw or a change of the text, or nothing raises the flag again. XSync
    // then waits until the server has handled the requests sent on this display; its 0 keeps the
    // waiting events in the queue.
    void WaitForPaint()
    {
        m_bPainted = false;
        KxWndTools::RunModalLoop(&m_bPainted, {}, -1);
        XSync(KxTools::GetDisplayService()->GetDisplay(0), 0);
    }

private:
    bool m_bOnScreen = false;
    bool m_bPainted = false;
};

// Three columns, filled row by row: n = 4 is column 1 of row 1, at 170, 42. The last one, n = 29,
// ends at 480, 326 and so fits the window of 500 x 340.
KxRect GetPlace(int n)
{
    return KxRect::At({10 + n % 3 * 160, 10 + n / 3 * 32}, {150, 28});
}

// Buttons, checkboxes and static texts in turn, ten of each, in the same order and places as in
// AddFltkControls.
void AddControls(Window& window)
{
    for (int n = 0; n < CONTROLS; n++)
    {
        const KxString text = FormatString(L"Control %d", n);
        KxWndPtr control = n % 3 == 0   ? KxWndPtr(window.CreateButton(text))
                           : n % 3 == 1 ? KxWndPtr(window.CreateCheckbox(text, 1))
                                        : KxWndPtr(window.CreateStatic(text));
        window.SetControlRect(control, GetPlace(n), false);
    }
}

// FLTK puts a new widget into the current group, so this must run between the constructor of the
// window and its end(). The window then owns the widgets and deletes them with itself.
void AddFltkControls()
{
    for (int n = 0; n < CONTROLS; n++)
    {
        const KxRect place = GetPlace(n);
        Fl_Widget* pControl = nullptr;
        if (n % 3 == 0)
            pControl = new Fl_Button(place.left, place.top, 150, 28);
        else if (n % 3 == 1)
            pControl = new Fl_Check_Button(place.left, place.top, 150, 28);
        else
            pControl = new Fl_Box(place.left, place.top, 150, 28);
        // Copied, because the string is gone after this statement and label() would keep just the
        // pointer.
        pControl->copy_label(("Control " + std::to_string(n)).c_str());
    }
}

void OurWindow(benchmark::State& state)
{
    Window(10, 10).WaitForPaint();   // the libraries are there
    for (auto _ : state)
    {
        // Made and destroyed inside the loop, so taking the window down is part of the time, as it
        // is in FltkWindow.
        Window window(500, 340);
        AddControls(window);
        window.WaitForPaint();
    }
}
BENCHMARK(OurWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

void FltkWindow(benchmark::State& state)
{
    Window screen(10, 10);
    for (auto _ : state)
    {
        Fl_Double_Window window(500, 340);
        AddFltkControls();
        window.end();
        window.show();
        window.wait_for_expose();
        Fl::flush();
        XSync(fl_display, 0);
    }
}
BENCHMARK(FltkWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

void OurRepaint(benchmark::State& state)
{
    Window window(1600, 1000);
    AddControls(window);
    window.WaitForPaint();
    for (auto _ : state)
    {
        // WaitForPaint lowers the flag after this call, so the wait is ended by a paint that comes
        // once Redraw has returned.
        window.Redraw();
        window.WaitForPaint();
    }
}
BENCHMARK(OurRepaint)->Unit(benchmark::kMillisecond)->UseRealTime();

void FltkRepaint(benchmark::State& state)
{
    Window screen(10, 10);
    Fl_Double_Window window(1600, 1000);
    AddFltkControls();
    window.end();
    window.show();
    window.wait_for_expose();
    for (auto _ : state)
    {
        window.redraw();
        Fl::flush();
        XSync(fl_display, 0);
    }
}
BENCHMARK(FltkRepaint)->Unit(benchmark::kMillisecond)->UseRealTime();

void OurTyping(benchmark::State& state)
{
    Window window(600, 400);
    KxTypedWndPtr<KxEditCtrl> edit = window.CreateEditCtrl(L"");
    edit->m_bMultiLine = true;
    window.SetControlRect(edit, {0, 0, 600, 400}, false);
    std::wstring text;
    // PARAGRAPH is plain ASCII, so each char widens to one wchar_t. It has 59 characters: 100
    // paragraphs make 5,900, and 10,000 make 590,000.
    for (int n = 0; n < state.range(0); n++)
        text += std::wstring(PARAGRAPH, PARAGRAPH + strlen(PARAGRAPH));
    edit->SetText(text.c_str(), KxEditCtrl::SILENT, false);
    edit->Focus(0);
    // Caret and anchor get the same offset, which leaves nothing selected. With 100 paragraphs
    // that is 2,950, the start of paragraph 50 counted from 0.
    edit->m_selection.m_caret.m_nOffset = edit->m_selection.m_anchor.m_nOffset = int(text.size() / 2);
    window.WaitForPaint();
    for (auto _ : state)
    {
        // The letters stay, so the text is one character longer after each pass.
        edit->InsertText(L"x", false, 0, 0);
        window.WaitForPaint();
    }
}
BENCHMARK(OurTyping)->Arg(100)->Arg(10000)->Unit(benchmark::kMillisecond)->UseRealTime();

void FltkTyping(benchmark::State& state)
{
    Window screen(10, 10);
    Fl_Double_Window window(600, 400);
    // Declared before the editor and so destroyed after it: the editor still uses the buffer when
    // it goes.
    Fl_Text_Buffer buffer;
    Fl_Text_Editor editor(0, 0, 600, 400);
    editor.buffer(&buffer);
    editor.wrap_mode(Fl_Text_Display::WRAP_AT_BOUNDS, 0);
    window.end();
    std::string text;
    for (int n = 0; n < state.range(0); n++)
        text += PARAGRAPH;
    buffer.text(text.c_str());
    editor.insert_position(int(text.size() / 2));
    editor.show_insert_position();
    window.show();
    window.wait_for_expose();
    for (auto _ : state)
    {
        editor.insert("x");
        editor.show_insert_position();
        Fl::flush();
        XSync(fl_display, 0);
    }
}
BENCHMARK(FltkTyping)->Arg(100)->Arg(10000)->Unit(benchmark::kMillisecond)->UseRealTime();

}   // namespace
