/*
 * Measures how long a menu of 200 items takes from its making until it is painted, for the
 * library's menu and for FLTK's. The library's menu is shown and events are handled one by one
 * until its window is visible and has a valid buffer. FLTK's popup has a loop of its own, so
 * drawing a label there adds an idle function that closes the menu. Both wait for the server
 * before a pass ends.
 */
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/popups/menu/KxMenuManager.h"
#include "KxCoreLib/UI/popups/menu/KxMenuWnd.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxNativeEvent.h"
#include "tests/UI/Screen.h"

#include <FL/Fl.H>
#include <FL/Fl_Menu_Item.H>
#include <FL/Fl_Window.H>
#include <FL/fl_draw.H>
#include <FL/x.H>
#include <benchmark/benchmark.h>
#include <vector>

// From filling a menu until it stands painted on a screen of its own.
static constexpr int ITEMS = 200;

static void UseScreen()
{
    // Made at the first call and never deleted.
    [[maybe_unused]] static const TestScreen* const pScreen = new TestScreen;   // libraries still say goodbye to it
}

static bool IsOnScreen(KxMenuWnd& menu)
{
    XWindowAttributes attributes;
    // IsViewable also requires that the windows above it are mapped.
    return XGetWindowAttributes(KxTools::GetDisplayService()->GetDisplay(0), menu.GetHandle(), &attributes) != 0 &&
           attributes.map_state == IsViewable;
}

static void OurMenu(benchmark::State& state)
{
    UseScreen();
    static KxApp app;
    KxTools::LoadToolsLibrary();
    for (auto _ : state)
    {
        // Made anew in each pass, so nothing of the last menu is left to speed up the next.
        KxMenuManager manager;
        IKxMenu* pRoot = manager.CreateRootMenu({}, nullptr);
        for (int n = 0; n < ITEMS; n++)
            pRoot->AppendItem(n, FormatString(L"Item %d\tCtrl+%d", n, n));
        auto* pMenu = static_cast<KxMenu*>(pRoot);
        pMenu->Show({100, 100}, {100, 100});
        KxNativeEvent event;
        while (!IsOnScreen(*pMenu->m_pWnd) || !pMenu->m_pWnd->GetDrawBuffer()->IsValid())
            KxWndTools::ProcessEvent(event);
        XSync(KxTools::GetDisplayService()->GetDisplay(0), 0);
    }
}
// Real time, since waiting for the server takes no processor time here.
BENCHMARK(OurMenu)->Unit(benchmark::kMillisecond)->UseRealTime();

// Runs when the menu is painted: its loop only ends with the menu.
static void Close(void*)
{
    // Removes itself first, so it runs once for a menu. The key has to be set before the event is
    // sent, as the menu reads it from there; Escape then makes popup return.
    Fl::remove_idle(Close);
    XSync(fl_display, 0);
    Fl::e_keysym = FL_Escape;
    Fl::handle(FL_KEYBOARD, Fl::grab());
}

static void DrawLabel(const Fl_Label* pLabel, int x, int y, int nWidth, int nHeight, Fl_Align align)
{
    fl_font(pLabel->font, pLabel->size);
    fl_color(pLabel->color);
    fl_draw(pLabel->value, x, y, nWidth, nHeight, align);
    // Many labels are drawn for one menu, but one idle call is enough.
    if (!Fl::has_idle(Close))
        Fl::add_idle(Close);
}

static void MeasureLabel(const Fl_Label* pLabel, int& nWidth, int& nHeight)
{
    // The same font as in DrawLabel, or the sizes wouldn't fit what is drawn.
    fl_font(pLabel->font, pLabel->size);
    fl_measure(pLabel->value, nWidth, nHeight);
}

static void Fltk(benchmark::State& state)
{
    UseScreen();
    Fl::set_labeltype(FL_FREE_LABELTYPE, DrawLabel, MeasureLabel);
    Fl_Window window(100, 100);   // its menus grab the pointer for one
    window.show();
    window.wait_for_expose();
    for (auto _ : state)
    {
        std::vector<std::string> texts;
        for (int n = 0; n < ITEMS; n++)
            texts.push_back("Item " + std::to_string(n));
        // The extra item stays empty: its null text marks the end of the menu.
        std::vector<Fl_Menu_Item> items(ITEMS + 1);
        for (size_t n = 0; n < ITEMS; n++)
        {
            // The items keep the pointers alone, so the texts are complete before this and live
            // until the popup is over.
            items[n].text = texts[n].c_str();
            // The letters start again after 26: item 27 gets Ctrl+B.
            items[n].shortcut_ = FL_CTRL + int('a' + n % 26);
            items[n].labeltype(FL_FREE_LABELTYPE);
            items[n].labelsize(14);
        }
        items[0].popup(100, 100);
    }
}
BENCHMARK(Fltk)->Unit(benchmark::kMillisecond)->UseRealTime();
