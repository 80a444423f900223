/*
 * Measures the library's own list control, once with stored texts and once as a virtual list that
 * makes them when asked. ListWindow sets up the application, a window and the list with its
 * columns, and each benchmark works through it. Paint runs the event loop until OnDraw has raised
 * m_bPainted, and then waits for the X server. So a painted step covers the way from the change
 * through the event loop to the server.
 */
#include "KxCoreLib/UI/report/KxListReportCtrl.h"

#include "KxCoreLib/UI/KxControlsWnd.h"
#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "bench/UI/Rows.h"
#include "interfaces/IKxDisplayService.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

// Our lists, beside GTK's and FLTK's in the other files: run it with a display, all in one go. A step ends when the
// server has the frame.
namespace
{

class List : public KxListReportCtrl
{
public:
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& cursor) override
    {
        // Tells the loop in ListWindow::Paint that the frame it waits for has come.
        m_bPainted = true;
        return KxListReportCtrl::OnDraw(pBuffer, rect, cursor);
    }

    bool m_bPainted = false;
};

class VirtualList : public List
{
public:
    void GetVirtualItemText(int nRow, int nColumn, KxString& text, KxReportCtrlItem* /*pItem*/) override
    {
        // Made from the row number at each call, so a million rows need no stored texts: row 5
        // gives "Row 5" and "Value 5".
        text.Format(nColumn == 0 ? L"Row %d" : L"Value %d", nRow);
    }
};

// A window on the screen with one list.
class ListWindow
{
public:
    explicit ListWindow(List* pList) : m_pList(pList)
    {
        // Made with the first window and shared by the later ones.
        static KxApp app;
        KxTools::LoadToolsLibrary();
        m_window.CreateEx(0, L"ListBench", L"Lists", STYLE_POPUP, {0, 0, LIST_WIDTH, LIST_HEIGHT}, {});
        pList->Create(&m_window, {0, 0, LIST_WIDTH, LIST_HEIGHT});
        m_window.AddControl(pList, true);
        for (int n = 0; n < COLUMNS; n++)
            pList->AddColumn(L"Column", KxReportCtrlHeader::ALIGN_LEFT, LIST_WIDTH / COLUMNS);
        m_window.SetWindowPos({0, 0, LIST_WIDTH, LIST_HEIGHT}, POS_SHOW, {});
        // This flag stays false, so it can't end the loop that gives the new window time to
        // appear.
        const bool bNever = false;
        KxWndTools::RunModalLoop(&bNever, {}, 500);
    }

    void Fill()
    {
        for (int nRow = 0; nRow < ROWS; nRow++)
        {
            // The first column comes with the new row; the others need the row to be there.
            m_pList->InsertItem(nRow, ToWide(GetRowText(nRow, 0)));
            for (int nColumn = 1; nColumn < COLUMNS; nColumn++)
                m_pList->SetItemText(nRow, nColumn, ToWide(GetRowText(nRow, nColumn)));
        }
    }
    // As in a program: what changed is painted when the event loop gets to it.
    void Paint()
    {
        // Has to be cleared before the loop, or the flag of the last frame would end it at once.
        m_pList->m_bPainted = false;
        KxWndTools::RunModalLoop(&m_pList->m_bPainted, &m_window, 1000);
        XSync(KxTools::GetDisplayService()->GetDisplay(0), 0);
    }

    List* m_pList;

private:
    static KxString ToWide(const std::string& text)
    {
        KxString wide;
        wide.AppendNarrow(text.c_str(), int(text.size()));
        return wide;
    }

    KxControlsWnd m_window;
};

void Fill(benchmark::State& state)
{
    ListWindow window(new List);
    // Taken with the window and its columns in place, so that these don't count towards the rows.
    const size_t nBefore = mallinfo2().uordblks + mallinfo2().hblkhd;
    for (auto _ : state)
    {
        window.Fill();
        window.Paint();
        state.PauseTiming();
        if (state.counters.empty())   // later ones take what the first left behind
            state.counters["bytes/row"] = double(mallinfo2().uordblks + mallinfo2().hblkhd - nBefore) / ROWS;
        // Each pass has to start with an empty list, and emptying it is not part of the time.
        window.m_pList->DeleteAllItems();
        state.ResumeTiming();
    }
}
BENCHMARK(Fill)->Unit(benchmark::kMillisecond);

void Sort(benchmark::State& state)
{
    ListWindow window(new List);
    window.Fill();
    bool bAscending = false;
    for (auto _ : state)
    {
        // Turned each time, so that a pass doesn't find the rows already in the order it asks for.
        bAscending = !bAscending;
        window.m_pList->Sort(nullptr, false, 0, 1, bAscending);
        window.Paint();
    }
}
BENCHMARK(Sort)->Unit(benchmark::kMillisecond);

// All rows are looked at, and one is found.
void Search(benchmark::State& state)
{
    ListWindow window(new List);
    window.Fill();
    window.m_pList->SetFindText(L"NO. 99999");
    for (auto _ : state)
        window.m_pList->Find(KxFindDirection::All);
    // The selection shows the result: one selected row means that the search has found its text.
    if (window.m_pList->GetSelectedCount(false) != 1)
        state.SkipWithError("not found");
}
BENCHMARK(Search)->Unit(benchmark::kMillisecond);

void WheelStep(benchmark::State& state, List* pList)
{
    ListWindow window(pList);
    // ROWS as the argument fills the list with texts; another number sets just the count, which is
    // enough for a list that makes its own.
    if (state.range(0) == ROWS)
        window.Fill();
    else
        pList->SetItemCount(int(state.range(0)));
    // The first frame of the filled list is painted here, outside the time.
    window.Paint();
    int nStep = 60;
    for (auto _ : state)
    {
        // Compares the position the list is heading for, which a step at an end leaves as it was.
        // The next step then goes the other way.
        const int nPosition = pList->GetTargetScrollY();
        pList->Scroll(0, nStep);
        if (pList->GetTargetScrollY() == nPosition)
            nStep = -nStep;   // at an end
        window.Paint();
    }
}
void Scroll(benchmark::State& state)
{
    WheelStep(state, new List);
}
BENCHMARK(Scroll)->Arg(ROWS)->Unit(benchmark::kMillisecond);

void ScrollVirtual(benchmark::State& state)
{
    WheelStep(state, new VirtualList);
}
BENCHMARK(ScrollVirtual)->Arg(1000000)->Unit(benchmark::kMillisecond);

void FillVirtual(benchmark::State& state)
{
    ListWindow window(new VirtualList);
    for (auto _ : state)
    {
        // The time covers setting the count and painting one frame, with texts for the cells the
        // list asks for.
        window.m_pList->SetItemCount(1000000);
        window.Paint();
        state.PauseTiming();
        window.m_pList->DeleteAllItems();
        state.ResumeTiming();
    }
}
BENCHMARK(FillVirtual)->Unit(benchmark::kMillisecond);

}   // namespace
