/*
 * Measures how long FLTK's table takes to fill, sort, search and scroll. Each benchmark first asks
 * for a display and then opens a window of its own with one list. The table knows just the number
 * of rows and calls draw_cell for what is visible, which reads the texts from m_rows. Apart from
 * the search, which draws nothing, a timed step ends with Paint, when the server has handled the
 * drawing.
 */
#include "bench/UI/Rows.h"

#include <FL/Fl.H>
#include <FL/Fl_Double_Window.H>
#include <FL/Fl_Table_Row.H>
#include <FL/fl_draw.H>
#include <FL/x.H>
#include <algorithm>
#include <array>
#include <benchmark/benchmark.h>
#include <cstring>
#include <vector>

// FLTK's table, which keeps no texts: the program has them in an array, draws the cells, and does the rest by hand.
namespace
{

class FltkList : public Fl_Table_Row
{
public:
    using Row = std::array<std::string, COLUMNS>;

    FltkList() : Fl_Table_Row(0, 0, LIST_WIDTH, LIST_HEIGHT)
    {
        cols(COLUMNS);
        col_header(1);
        col_width_all(LIST_WIDTH / COLUMNS);
        row_height_all(23);
        // The table is the current group after its constructor; widgets made later would otherwise
        // go into it.
        end();
    }

    void Fill()
    {
        // This adds to what is there, so Clear has to come before another Fill.
        for (int nRow = 0; nRow < ROWS; nRow++)
            m_rows.push_back({GetRowText(nRow, 0), GetRowText(nRow, 1), GetRowText(nRow, 2)});
        rows(ROWS);
    }
    void Clear()
    {
        // The count goes first, so that the table has no row whose text is gone.
        rows(0);
        m_rows = {};
    }

    std::vector<Row> m_rows;

protected:
    void draw_cell(TableContext context, int nRow, int nColumn, int x, int y, int w, int h) override
    {
        if (context != CONTEXT_CELL && context != CONTEXT_COL_HEADER)
            return;
        // Keeps a long text out of the next column.
        fl_push_clip(x, y, w, h);
        fl_color(FL_WHITE);
        fl_rectf(x, y, w, h);
        fl_color(FL_BLACK);
        fl_font(FL_HELVETICA, 14);
        const bool bHeader = context == CONTEXT_COL_HEADER;
        fl_draw(bHeader ? "Column" : m_rows[size_t(nRow)][size_t(nColumn)].c_str(), x + 4, y, w - 8, h, FL_ALIGN_LEFT);
        fl_pop_clip();
    }
};

class FltkWindow
{
public:
    FltkWindow() : m_window(LIST_WIDTH, LIST_HEIGHT)
    {
        // The new window is the current group, so the list becomes its child and is deleted with
        // it.
        m_pList = new FltkList;   // the window's
        m_window.end();
        m_window.border(0);
        m_window.show();
        m_window.wait_for_expose();
    }
    void Paint()
    {
        // Marks the whole list, draws it without waiting for the event loop, and waits for the
        // server. Without the last step the time would end while requests are still under way.
        m_pList->redraw();
        Fl::flush();
        XSync(fl_display, False);
    }

    FltkList* m_pList;

private:
    Fl_Double_Window m_window;
};

bool HasDisplay(benchmark::State& state)
{
    // FLTK ends the program if it can't open a display, so the variable is checked first.
    static const bool s_bDisplay = getenv("DISPLAY") && (fl_open_display(), fl_display);
    if (!s_bDisplay)
        state.SkipWithError("no display");
    return s_bDisplay;
}

void FltkFill(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    FltkWindow window;
    for (auto _ : state)
    {
        window.m_pList->Fill();
        window.Paint();
        state.PauseTiming();
        window.m_pList->Clear();
        state.ResumeTiming();
    }
}
BENCHMARK(FltkFill)->Unit(benchmark::kMillisecond);

void FltkSort(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    FltkWindow window;
    window.m_pList->Fill();
    bool bAscending = false;
    for (auto _ : state)
    {
        bAscending = !bAscending;
        // Descending order swaps the two rows. Negating the result instead would call equal rows
        // smaller than each other, which std::stable_sort doesn't allow.
        const auto isBefore = [bAscending](const FltkList::Row& a, const FltkList::Row& b)
        { return strcasecmp((bAscending ? a : b)[0].c_str(), (bAscending ? b : a)[0].c_str()) < 0; };
        std::stable_sort(window.m_pList->m_rows.begin(), window.m_pList->m_rows.end(), isBefore);
        window.Paint();
    }
}
BENCHMARK(FltkSort)->Unit(benchmark::kMillisecond);

void FltkSearch(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    FltkWindow window;
    window.m_pList->Fill();
    ptrdiff_t nFound = 0;
    for (auto _ : state)
        nFound = std::count_if(window.m_pList->m_rows.begin(), window.m_pList->m_rows.end(),
                               [](const FltkList::Row& row) { return strcasestr(row[0].c_str(), "NO. 99999"); });
    // Exactly one row may match, which shows that the search did its work.
    if (nFound != 1)
        state.SkipWithError("not found");
}
BENCHMARK(FltkSearch)->Unit(benchmark::kMillisecond);

void FltkScroll(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    FltkWindow window;
    window.m_pList->Fill();
    int nRow = 0;
    for (auto _ : state)
    {
        // Three rows a step, and back towards the top before the last hundred rows are reached.
        nRow = (nRow + 3) % (ROWS - 100);
        window.m_pList->row_position(nRow);
        window.Paint();
    }
}
BENCHMARK(FltkScroll)->Unit(benchmark::kMillisecond);

}   // namespace
