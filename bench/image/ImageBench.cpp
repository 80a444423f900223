/*
 * Times drawing text, measuring letters, filling rectangles and drawing a picture with IKxImage,
 * with cairo and pango, and with FLTK. The work is the same throughout: CELLS calls, placed by
 * GetCell where something is drawn. MakePicture and CairoPicture provide the target in memory,
 * while RunFltk draws to a pixmap of the X server and waits for it after each round. GetApp loads
 * the image library on its first call and is the way to everything made by it.
 */
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxImageApp.h"

#include <FL/Fl.H>
#include <FL/Fl_RGB_Image.H>
#include <FL/fl_draw.H>
#include <FL/x.H>
#include <benchmark/benchmark.h>
#include <cstdio>
#include <dlfcn.h>
#include <filesystem>
#include <memory>
#include <pango/pangocairo.h>
#include <string>
#include <vector>

// What a window asks of the image library, beside the same made with cairo and pango directly and with FLTK, which
// draws through the X server and is left out without one. One round is a page of a list.
namespace
{

constexpr int WIDTH = 1000;
constexpr int HEIGHT = 800;
constexpr int CELLS = 200;

// Five columns of 200 by 20, filled row by row, so that 200 cells cover 1000 x 800 exactly. Cell 7
// is column 2 of row 1: {400, 20, 600, 40}.
KxRect GetCell(int i)
{
    const int x = i % 5 * 200;
    const int y = i / 5 * 20;
    return {x, y, x + 200, y + 20};
}

// The same texts as char and as wchar_t, made ahead so that no conversion is timed. They are
// ASCII, so widening byte by byte is enough.
struct Texts
{
    Texts()
    {
        for (int i = 0; i < CELLS; i++)
        {
            m_narrow.push_back("Track " + std::to_string(i * 37) + " of the album");
            m_wide.emplace_back(m_narrow.back().begin(), m_narrow.back().end());
        }
    }
    std::vector<std::string> m_narrow;
    std::vector<std::wstring> m_wide;
};
const Texts& GetTexts()
{
    static const Texts s_texts;
    return s_texts;
}

// Looks in the folder of the running program, whatever the working directory is. RTLD_NOW resolves
// all functions at once, so a missing one shows here and not at its first call during a
// measurement.
void* Load(const char* pName)
{
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return dlopen((folder / pName).c_str(), RTLD_NOW);
}

// Beside the tools library, whose display tells the scale, as in a program with windows.
IKxImageApp* GetApp()
{
    // Both handles are static: the libraries are loaded once, the tools first, and stay loaded.
    static void* s_pTools = Load("libKxTools.so");
    static void* s_pLibrary = s_pTools ? Load("libKxImage.so") : nullptr;
    return reinterpret_cast<IKxImageApp* (*)()>(dlsym(s_pLibrary, "GetKxImageAppDLL"))();
}

// The caller owns the picture; CreateImage gives a bare pointer, which the unique_ptr takes at
// once.
std::unique_ptr<IKxImage> MakePicture(int nWidth, int nHeight)
{
    std::unique_ptr<IKxImage> picture(GetApp()->CreateImage());
    picture->Create(nWidth, nHeight, {}, 0);
    picture->Erase(0xF8F6F5, 255);
    return picture;
}

// A cairo context on a surface of its own.
struct CairoPicture
{
    // Members are initialised in the order of their declaration, so m_pSurface must stay declared
    // before m_pCairo, which is created from it.
    CairoPicture(int nWidth, int nHeight)
        : m_pSurface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, nWidth, nHeight)),
          m_pCairo(cairo_create(m_pSurface))
    {
        cairo_set_source_rgb(m_pCairo, 1, 1, 1);
        cairo_paint(m_pCairo);
    }
    ~CairoPicture()
    {
        cairo_destroy(m_pCairo);
        cairo_surface_destroy(m_pSurface);
    }
    // A copy would release the same surface and context a second time.
    CairoPicture(const CairoPicture&) = delete;
    CairoPicture& operator=(const CairoPicture&) = delete;

    cairo_surface_t* m_pSurface;
    cairo_t* m_pCairo;
};

// Draws pages with FLTK off the screen and waits until the server has done each.
template <typename Draw>
void RunFltk(benchmark::State& state, Draw draw)
{
    // Asked once. The variable is looked at first, because fl_open_display ends the program when
    // it finds no display.
    static const bool s_bDisplay = getenv("DISPLAY") && (fl_open_display(), fl_display);
    if (!s_bDisplay)
        return state.SkipWithError("no display");
    // The depth is that of FLTK's visual, as its drawing context has to match the pixmap.
    const Fl_Offscreen pixels =
        XCreatePixmap(fl_display, RootWindow(fl_display, fl_screen), WIDTH, HEIGHT, unsigned(fl_visual->depth));
    fl_begin_offscreen(pixels);
    for (auto _ : state)
    {
        for (int i = 0; i < CELLS; i++)
            draw(i, GetCell(i));
        // Drawing calls are just queued for the server. Without the wait, the round would measure
        // the queueing and leave the drawing to a later one.
        XSync(fl_display, False);
    }
    // Drawing must be turned back to the former target before the pixmap is deleted.
    fl_end_offscreen();
    fl_delete_offscreen(pixels);
}

// An absolute size is in device units, here 13 pixels whatever the resolution, the size that the
// FLTK cases pass to fl_font. The caller frees the description.
PangoFontDescription* MakeDescription()
{
    PangoFontDescription* description = pango_font_description_from_string("sans-serif");
    pango_font_description_set_absolute_size(description, 13 * PANGO_SCALE);
    return description;
}

void TextOurs(benchmark::State& state)
{
    const auto picture = MakePicture(WIDTH, HEIGHT);
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            // DrawText takes the rectangle by address, so each call gets a fresh one.
            KxRect cell = GetCell(i);
            picture->DrawText(GetTexts().m_wide[size_t(i)].c_str(), &cell, 0, nullptr,
                              KX_TEXT_ONE_LINE | KX_TEXT_MIDDLE, -1);
        }
}
BENCHMARK(TextOurs)->Unit(benchmark::kMicrosecond);

// The number runs on through the rounds, so no text comes twice in one run: the second round
// starts with "Track 200 of the album". Making the string is part of the time.
void TextNeverSeenOurs(benchmark::State& state)
{
    const auto picture = MakePicture(WIDTH, HEIGHT);
    int number = 0;
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            KxRect cell = GetCell(i);
            const std::wstring text = L"Track " + std::to_wstring(number++) + L" of the album";
            picture->DrawText(text.c_str(), &cell, 0, nullptr, KX_TEXT_ONE_LINE | KX_TEXT_MIDDLE, -1);
        }
}
BENCHMARK(TextNeverSeenOurs)->Unit(benchmark::kMicrosecond);

void TextPangoCairo(benchmark::State& state)
{
    const CairoPicture picture(WIDTH, HEIGHT);
    PangoFontDescription* font = MakeDescription();
    cairo_set_source_rgb(picture.m_pCairo, 0, 0, 0);
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            // A new layout for each text, so shaping it is done again each time; the colour, set
            // once before the loop, holds for all.
            PangoLayout* layout = pango_cairo_create_layout(picture.m_pCairo);
            pango_layout_set_font_description(layout, font);
            pango_layout_set_text(layout, GetTexts().m_narrow[size_t(i)].c_str(), -1);
            cairo_move_to(picture.m_pCairo, GetCell(i).left, GetCell(i).top);
            pango_cairo_show_layout(picture.m_pCairo, layout);
            g_object_unref(layout);
        }
    pango_font_description_free(font);
}
BENCHMARK(TextPangoCairo)->Unit(benchmark::kMicrosecond);

void TextFltk(benchmark::State& state)
{
    const auto draw = [](int i, const KxRect& cell)
    {
        fl_color(FL_BLACK);
        fl_font(FL_HELVETICA, 13);
        // fl_draw takes the baseline and not the top of the text, hence the 15 pixels down in a
        // cell of 20.
        fl_draw(GetTexts().m_narrow[size_t(i)].c_str(), cell.left, cell.top + 15);
    };
    RunFltk(state, draw);
}
BENCHMARK(TextFltk)->Unit(benchmark::kMicrosecond);

void MeasureLettersOurs(benchmark::State& state)
{
    IKxFontManager* fonts = GetApp()->GetFontManager();
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            // Goes through 64 characters from '0' to 'o'. In 200 cells each comes three times and
            // the first eight a fourth time.
            const wchar_t letter[] = {wchar_t(L'0' + i % 64), 0};
            benchmark::DoNotOptimize(fonts->GetTextExtent(letter, nullptr, 0, 0x7FFFFFFF));
        }
}
BENCHMARK(MeasureLettersOurs)->Unit(benchmark::kMicrosecond);

void MeasureLettersPango(benchmark::State& state)
{
    const CairoPicture picture(1, 1);
    PangoFontDescription* font = MakeDescription();
    // One layout serves all letters here, unlike in TextPangoCairo; setting another text makes
    // pango measure anew.
    PangoLayout* layout = pango_cairo_create_layout(picture.m_pCairo);
    pango_layout_set_font_description(layout, font);
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            const char letter = char('0' + i % 64);
            int width = 0;
            // The length of 1 is needed, as the letter has no terminating zero.
            pango_layout_set_text(layout, &letter, 1);
            pango_layout_get_pixel_size(layout, &width, nullptr);
            benchmark::DoNotOptimize(width);
        }
    g_object_unref(layout);
    pango_font_description_free(font);
}
BENCHMARK(MeasureLettersPango)->Unit(benchmark::kMicrosecond);

void MeasureLettersFltk(benchmark::State& state)
{
    const auto draw = [](int i, const KxRect&)
    {
        const char letter = char('0' + i % 64);
        fl_font(FL_HELVETICA, 13);
        // fl_width measures in the current font, so fl_font must come first. Nothing is drawn, but
        // the font needs the display that RunFltk opens.
        benchmark::DoNotOptimize(fl_width(&letter, 1));
    };
    RunFltk(state, draw);
}
BENCHMARK(MeasureLettersFltk)->Unit(benchmark::kMicrosecond);

void FillOurs(benchmark::State& state)
{
    const auto picture = MakePicture(WIDTH, HEIGHT);
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
            picture->FillRect(GetCell(i), 0xFAE7DB, 255, 255);
}
BENCHMARK(FillOurs)->Unit(benchmark::kMicrosecond);

void FillCairo(benchmark::State& state)
{
    const CairoPicture picture(WIDTH, HEIGHT);
    // Replaces the pixels instead of blending with what is there.
    cairo_set_operator(picture.m_pCairo, CAIRO_OPERATOR_SOURCE);
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            cairo_set_source_rgb(picture.m_pCairo, 0.85, 0.9, 0.98);
            cairo_rectangle(picture.m_pCairo, GetCell(i).left, GetCell(i).top, 200, 20);
            // Filling also clears the path; otherwise each rectangle would be added to those
            // before it.
            cairo_fill(picture.m_pCairo);
        }
}
BENCHMARK(FillCairo)->Unit(benchmark::kMicrosecond);

void FillFltk(benchmark::State& state)
{
    RunFltk(state, [](int, const KxRect& cell) { fl_rectf(cell.left, cell.top, 200, 20, 219, 231, 250); });
}
BENCHMARK(FillFltk)->Unit(benchmark::kMicrosecond);

// Argument: the side of the square that a picture of 48 x 48 is drawn to.
void PictureOurs(benchmark::State& state)
{
    const auto picture = MakePicture(WIDTH, HEIGHT);
    const auto icon = MakePicture(48, 48);
    icon->FillGradient({4, 4, 40, 40}, 0xFF0000, 0x0000FF, 128);
    const int side = int(state.range(0));
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            const KxRect cell = GetCell(i);
            // 48 draws at the original size, 20 shrinks and 72 enlarges. Cells are 20 high, so the
            // larger squares overlap the rows below, and those of the last row, from 780 on, pass
            // the bottom at 800.
            icon->Draw(picture.get(), {cell.left, cell.top, cell.left + side, cell.top + side}, 0);
        }
}
BENCHMARK(PictureOurs)->Arg(48)->Arg(20)->Arg(72)->Unit(benchmark::kMicrosecond);

void PictureCairo(benchmark::State& state)
{
    const CairoPicture picture(WIDTH, HEIGHT);
    const CairoPicture icon(48, 48);
    // Puts the half-transparent blue in place of the white that the constructor painted. Blending
    // would leave opaque pixels, and drawing the icon would no longer have to mix.
    cairo_set_operator(icon.m_pCairo, CAIRO_OPERATOR_SOURCE);
    cairo_set_source_rgba(icon.m_pCairo, 0, 0, 1, 0.5);
    cairo_rectangle(icon.m_pCairo, 4, 4, 36, 36);
    cairo_fill(icon.m_pCairo);
    const int side = int(state.range(0));
    for (auto _ : state)
        for (int i = 0; i < CELLS; i++)
        {
            // Clip, offset and scale add up from call to call, so each cell starts from the saved
            // state. The clip is needed because the padded source below has no edge and would
            // paint the whole surface.
            cairo_save(picture.m_pCairo);
            cairo_rectangle(picture.m_pCairo, GetCell(i).left, GetCell(i).top, side, side);
            cairo_clip(picture.m_pCairo);
            // Moved before it is scaled, so that the place of the cell counts in pixels of the
            // target. For a side of 20 the scale is 20 / 48, about 0.417.
            cairo_translate(picture.m_pCairo, GetCell(i).left, GetCell(i).top);
            cairo_scale(picture.m_pCairo, side / 48.0, side / 48.0);
            cairo_set_source_surface(picture.m_pCairo, icon.m_pSurface, 0, 0);
            // Set on the new source each time. With padding, the border pixels of a scaled icon
            // mix with their own kind and not with transparency outside.
            cairo_pattern_set_extend(cairo_get_source(picture.m_pCairo), CAIRO_EXTEND_PAD);
            cairo_paint(picture.m_pCairo);
            cairo_restore(picture.m_pCairo);
        }
}
BENCHMARK(PictureCairo)->Arg(48)->Arg(20)->Arg(72)->Unit(benchmark::kMicrosecond);

void PictureFltk(benchmark::State& state)
{
    // Static because Fl_RGB_Image keeps the pointer and does not copy the bytes.
    static const std::vector<uchar> s_bytes(48 * 48 * 4, 128);
    Fl_RGB_Image icon(s_bytes.data(), 48, 48, 4);
    Fl_Image::RGB_scaling(FL_RGB_SCALING_BILINEAR);
    const int side = int(state.range(0));
    const auto draw = [&](int, const KxRect& cell)
    {
        // The scaled copy is made for each cell and deleted after it, so scaling is timed along
        // with drawing.
        const std::unique_ptr<Fl_Image> scaled(icon.copy(side, side));
        scaled->draw(cell.left, cell.top);
    };
    RunFltk(state, draw);
}
BENCHMARK(PictureFltk)->Arg(48)->Arg(20)->Arg(72)->Unit(benchmark::kMicrosecond);

}   // namespace
