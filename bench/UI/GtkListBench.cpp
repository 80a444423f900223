/*
 * Measures filling, sorting, searching and scrolling in GTK's tree view. GtkList holds a popup
 * window with the view in a scrolled area; Fill builds a new store and hands it to the view, which
 * then owns it. Each benchmark makes its own list after the check for a display. The steps that
 * change the picture end with Paint, while the search reads the model without drawing.
 */
#include "bench/UI/Rows.h"

#include <benchmark/benchmark.h>
#include <cstring>
#include <gtk/gtk.h>
#include <malloc.h>

// GTK's tree view, as fast as it gets: rows of one height, and the model is filled before the view has it.
namespace
{

class GtkList
{
public:
    GtkList()
    {
        // A popup window is placed without the window manager, which could otherwise change its
        // size.
        m_pWindow = gtk_window_new(GTK_WINDOW_POPUP);
        m_pView = gtk_tree_view_new();
        GtkWidget* pScrolled = gtk_scrolled_window_new(nullptr, nullptr);
        for (int n = 0; n < COLUMNS; n++)
        {
            GtkTreeViewColumn* pColumn =
                gtk_tree_view_column_new_with_attributes("Column", gtk_cell_renderer_text_new(), "text", n, nullptr);
            // The fixed height mode below demands columns of fixed sizing, so this has to come
            // first.
            gtk_tree_view_column_set_sizing(pColumn, GTK_TREE_VIEW_COLUMN_FIXED);
            gtk_tree_view_column_set_fixed_width(pColumn, LIST_WIDTH / COLUMNS);
            gtk_tree_view_append_column(GTK_TREE_VIEW(m_pView), pColumn);
        }
        gtk_tree_view_set_fixed_height_mode(GTK_TREE_VIEW(m_pView), true);
        gtk_container_add(GTK_CONTAINER(pScrolled), m_pView);
        gtk_container_add(GTK_CONTAINER(m_pWindow), pScrolled);
        gtk_window_set_default_size(GTK_WINDOW(m_pWindow), LIST_WIDTH, LIST_HEIGHT);
        gtk_widget_show_all(m_pWindow);
        // Lets the window appear and get its layout before anything is timed.
        RunEvents();
    }
    // The view goes with its window, and lets go of the model.
    ~GtkList() { gtk_widget_destroy(m_pWindow); }
    GtkList(const GtkList&) = delete;
    GtkList& operator=(const GtkList&) = delete;

    void Fill()
    {
        // The types are written out one by one, so COLUMNS has to be 3.
        GtkListStore* pStore = gtk_list_store_new(COLUMNS, G_TYPE_STRING, G_TYPE_STRING, G_TYPE_STRING);
        // Position -1 appends. The texts go in together with the row, so there is one signal for
        // it instead of an insertion and a later change. The store copies the strings, which live
        // until the end of the call.
        for (int n = 0; n < ROWS; n++)
            gtk_list_store_insert_with_values(pStore, nullptr, -1, 0, GetRowText(n, 0).c_str(), 1,
                                              GetRowText(n, 1).c_str(), 2, GetRowText(n, 2).c_str(), -1);
        gtk_tree_view_set_model(GTK_TREE_VIEW(m_pView), GTK_TREE_MODEL(pStore));
        // The view has its own reference now. With this one gone, Clear frees the store by taking
        // it from the view.
        g_object_unref(pStore);
    }
    void Clear() { gtk_tree_view_set_model(GTK_TREE_VIEW(m_pView), nullptr); }
    GtkTreeModel* GetModel() const { return gtk_tree_view_get_model(GTK_TREE_VIEW(m_pView)); }

    // At once: the frame clock would wait for the next refresh of the screen.
    void Paint()
    {
        gtk_widget_queue_draw(m_pView);
        G_GNUC_BEGIN_IGNORE_DEPRECATIONS
        gdk_window_process_updates(gtk_widget_get_window(m_pWindow), true);
        G_GNUC_END_IGNORE_DEPRECATIONS
        gdk_display_sync(gdk_display_get_default());
    }
    static void RunEvents()
    {
        while (gtk_events_pending())
            gtk_main_iteration_do(false);
    }

    GtkWidget* m_pWindow;
    GtkWidget* m_pView;
};

bool HasDisplay(benchmark::State& state)
{
    // Unlike gtk_init, this returns false without a display and doesn't end the program.
    static const bool s_bDisplay = gtk_init_check(nullptr, nullptr);
    if (!s_bDisplay)
        state.SkipWithError("no display");
    return s_bDisplay;
}

void GtkFill(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    GtkList list;
    // Bytes in use on the heap plus those in blocks mapped on their own. Taken after the window is
    // made, so that the difference is due to the rows and their first painting.
    const size_t nBefore = mallinfo2().uordblks + mallinfo2().hblkhd;
    for (auto _ : state)
    {
        list.Fill();
        list.Paint();
        state.PauseTiming();
        if (state.counters.empty())   // later ones take what the first left behind
            state.counters["bytes/row"] = double(mallinfo2().uordblks + mallinfo2().hblkhd - nBefore) / ROWS;
        list.Clear();
        state.ResumeTiming();
    }
}
BENCHMARK(GtkFill)->Unit(benchmark::kMillisecond);

void GtkSort(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    GtkList list;
    list.Fill();
    bool bAscending = false;
    for (auto _ : state)
    {
        // The direction has to change, since the store does nothing when it gets the order it
        // already has.
        bAscending = !bAscending;
        gtk_tree_sortable_set_sort_column_id(GTK_TREE_SORTABLE(list.GetModel()), 0,
                                             bAscending ? GTK_SORT_ASCENDING : GTK_SORT_DESCENDING);
        list.Paint();
    }
}
BENCHMARK(GtkSort)->Unit(benchmark::kMillisecond);

// It has no search of its own for what lies inside a text, so a program walks the model.
void GtkSearch(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    GtkList list;
    list.Fill();
    int nFound = 0;
    for (auto _ : state)
    {
        nFound = 0;
        GtkTreeIter row;
        for (gboolean bRow = gtk_tree_model_get_iter_first(list.GetModel(), &row); bRow;
             bRow = gtk_tree_model_iter_next(list.GetModel(), &row))
        {
            char* pText = nullptr;
            gtk_tree_model_get(list.GetModel(), &row, 0, &pText, -1);
            // The text is a copy to be freed, and so is the folded one. Folding makes small
            // letters, so the text looked for is written in them.
            char* pFolded = g_utf8_casefold(pText, -1);
            nFound += strstr(pFolded, "no. 99999") != nullptr;
            g_free(pFolded);
            g_free(pText);
        }
    }
    if (nFound != 1)
        state.SkipWithError("not found");
}
BENCHMARK(GtkSearch)->Unit(benchmark::kMillisecond);

void GtkScroll(benchmark::State& state)
{
    if (!HasDisplay(state))
        return;
    GtkList list;
    list.Fill();
    // The view takes in its new model here, so that the adjustment has its range before the first
    // step.
    GtkList::RunEvents();
    GtkAdjustment* pPosition = gtk_scrollable_get_vadjustment(GTK_SCROLLABLE(list.m_pView));
    double dStep = 60;
    for (auto _ : state)
    {
        const double dBefore = gtk_adjustment_get_value(pPosition);
        gtk_adjustment_set_value(pPosition, dBefore + dStep);
        // The adjustment keeps the value within its range. At 0 a step of -60 changes nothing, so
        // the next one goes down by 60.
        if (gtk_adjustment_get_value(pPosition) == dBefore)
            dStep = -dStep;
        list.Paint();
    }
}
BENCHMARK(GtkScroll)->Unit(benchmark::kMillisecond);

}   // namespace
