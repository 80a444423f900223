#include "bench/UI/Rows.h"

#include <FL/Fl.H>
#include <FL/Fl_Double_Window.H>
#include <FL/Fl_Table_Row.H>
#include <FL/fl_draw.H>
#include <FL/x.H>
#include <benchmark/benchmark.h>
#include <vector>

// FLTK's table, which keeps no texts: the program has them in an array and draws the cells.
namespace
{

class FltkList : public Fl_Table_Row
{
public:
    FltkList() : Fl_Table_Row(0, 0, LIST_WIDTH, LIST_HEIGHT)
    {
        for (int n = 0; n < ROWS * COLUMNS; n++)
            m_texts.push_back(GetRowText(n / COLUMNS, n % COLUMNS));
        rows(ROWS);
        cols(COLUMNS);
        col_header(1);
        col_width_all(LIST_WIDTH / COLUMNS);
        row_height_all(23);
        end();
    }

protected:
    void draw_cell(TableContext context, int nRow, int nColumn, int x, int y, int w, int h) override
    {
        if (context != CONTEXT_CELL && context != CONTEXT_COL_HEADER)
            return;
        fl_push_clip(x, y, w, h);
        fl_color(FL_WHITE);
        fl_rectf(x, y, w, h);
        fl_color(FL_BLACK);
        fl_font(FL_HELVETICA, 14);
        const bool bHeader = context == CONTEXT_COL_HEADER;
        fl_draw(bHeader ? "Column" : m_texts[size_t(nRow * COLUMNS + nColumn)].c_str(), x + 4, y, w - 8, h,
                FL_ALIGN_LEFT);
        fl_pop_clip();
    }

private:
    std::vector<std::string> m_texts;
};

void FltkScroll(benchmark::State& state)
{
    static const bool s_bDisplay = getenv("DISPLAY") && (fl_open_display(), fl_display);
    if (!s_bDisplay)
        return state.SkipWithError("no display");
    Fl_Double_Window window(LIST_WIDTH, LIST_HEIGHT);
    FltkList list;
    window.end();
    window.border(0);
    window.show();
    window.wait_for_expose();
    int nRow = 0;
    for (auto _ : state)
    {
        nRow = (nRow + 3) % (ROWS - 100);
        list.row_position(nRow);
        Fl::flush();
        XSync(fl_display, False);
    }
}
BENCHMARK(FltkScroll)->Unit(benchmark::kMillisecond);

}   // namespace
