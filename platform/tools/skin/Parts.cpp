/*
 * Draws the parts of the skin from boxes, discs and short strokes, and lists them in a table with
 * their names, numbers of states, design sizes and drawing functions. SkinService makes one
 * SkinElement from each entry; that element checks a state number and hands it on with the
 * function, which turns the number into colours and shapes, mostly through small tables indexed
 * without a check. What a number means differs from part to part, so an entry's count of states
 * and its function must be changed together. No function keeps anything between calls. DrawIcon
 * stands outside the table and is called with an icon's number.
 */
#include "platform/tools/skin/Parts.h"

#include "platform/tools/skin/Canvas.h"
#include "platform/tools/skin/Palette.h"
#include "platform/tools/skin/Screen.h"

namespace
{

// The order counts: these values index the colour tables with four entries below, and they are the
// state numbers that callers pass in. Parts with another numbering, such as rows, tabs and the
// slider's front, don't use them.
enum State
{
    NORMAL,
    HOT,   // or focused
    PRESSED,
    DISABLED,
};

// The values double as numbers: NO_MARK and MARKED are the remainder of a frame number divided by
// 2, and all three are the first three icon numbers in DrawIcon.
enum Mark
{
    NO_MARK,
    MARKED,
    PARTLY,
};

enum Shape
{
    BOX,
    CIRCLE,
};

// DrawBox is given this radius as it is, while DrawFrame and FillRounded are given radii that have
// already gone through Scale.
constexpr double RADIUS = 4;   // of corners

}   // namespace

// Serves parts with the four states of State. The index isn't checked, so a part with more states
// must not use it.
static uint32_t GetGlyphColor(int nState)
{
    constexpr uint32_t COLORS[] = {Palette::SECOND_TEXT, Palette::TEXT, Palette::ACCENT, Palette::DISABLED};
    return COLORS[nState];
}

// The tip lies at a negative y, as y grows downwards. A half width of 3 gives the points (-3,
// 1.5), (0, -1.5) and (3, 1.5), so a chevron is half as high as it is wide.
static void DrawChevronUp(Canvas& canvas, Canvas::CDot center, double fHalf, uint32_t nColor)
{
    canvas.DrawGlyph(center, {{-fHalf, fHalf / 2}, {0, -fHalf / 2}, {fHalf, fHalf / 2}}, 1.25, nColor);
}

static void DrawChevronDown(Canvas& canvas, Canvas::CDot center, double fHalf, uint32_t nColor)
{
    canvas.DrawGlyph(center, {{-fHalf, -fHalf / 2}, {0, fHalf / 2}, {fHalf, -fHalf / 2}}, 1.25, nColor);
}

static void DrawCross(Canvas& canvas, int nState)
{
    canvas.DrawGlyph(canvas.GetCenter(), {{-3.5, -3.5}, {3.5, 3.5}}, 1.25, GetGlyphColor(nState));
    canvas.DrawGlyph(canvas.GetCenter(), {{3.5, -3.5}, {-3.5, 3.5}}, 1.25, GetGlyphColor(nState));
}

// Buttons and fields

static void DrawButton(Canvas& canvas, int nState)
{
    // One ground for each State; only the edge is decided apart from it, since hot and pressed
    // share the accent colour.
    constexpr uint32_t GROUNDS[] = {Palette::SURFACE, Palette::HOT, Palette::PRESSED, Palette::WINDOW};
    const bool bMarked = nState == HOT || nState == PRESSED;
    canvas.DrawBox(0, 0, canvas.GetWidth(), canvas.GetHeight(), RADIUS, GROUNDS[nState],
                   bMarked ? Palette::ACCENT : Palette::LINE);
}

// Lies over what has the focus, just inside its edge.
static void DrawFocusRing(Canvas& canvas, int)
{
    // The frame moves in by one hairline on each side, and its radius shrinks by as much to keep
    // the corners parallel to the edge. With a hairline of 1 at scale 1, a 75 x 23 button gets a
    // frame of 73 x 21 with radius 3.
    const int n = canvas.GetHairline();
    canvas.DrawFrame(n, n, canvas.GetWidth() - 2 * n, canvas.GetHeight() - 2 * n, canvas.Scale(RADIUS) - n,
                     canvas.Scale(2), Palette::RING);
}

static void DrawField(Canvas& canvas, uint32_t nGround, uint32_t nEdge)
{
    canvas.DrawBox(0, 0, canvas.GetWidth(), canvas.GetHeight(), RADIUS, nGround, nEdge);
}

// Fills the whole box with the ring colour, then covers all but its outer two hairlines with the
// surface. What stays visible round the inside is the edge and, within it, the ring, so the order
// of the two calls matters.
static void DrawActiveField(Canvas& canvas)
{
    DrawField(canvas, Palette::RING, Palette::ACCENT);
    const int n = 2 * canvas.GetHairline();
    canvas.FillRounded(n, n, canvas.GetWidth() - 2 * n, canvas.GetHeight() - 2 * n, canvas.Scale(RADIUS) - n,
                       Palette::SURFACE);
}

static void DrawEditBackground(Canvas& canvas, int nState)
{
    if (nState == 2)   // focused
        return DrawActiveField(canvas);
    // The third entry is only there to keep the indexes in step: state 2 has returned above and
    // never reads it.
    constexpr uint32_t EDGES[] = {Palette::LINE, Palette::STRONG_LINE, 0, Palette::LINE};
    DrawField(canvas, nState == DISABLED ? Palette::WINDOW : Palette::SURFACE, EDGES[nState]);
}

// Differs from the edit field in the hot state, where the edge takes the accent colour instead of
// a stronger grey line.
static void DrawComboBackground(Canvas& canvas, int nState)
{
    if (nState == 2)   // its list is open
        return DrawActiveField(canvas);
    DrawField(canvas, nState == DISABLED ? Palette::WINDOW : Palette::SURFACE,
              nState == HOT ? Palette::ACCENT : Palette::LINE);
}

static void DrawComboArrow(Canvas& canvas, int nState)
{
    // Measured from the right edge, not from the middle, so the arrow keeps its place however wide
    // the rectangle is. At scale 1 a width of 100 puts its centre at x = 89.
    const double x = canvas.GetWidth() - canvas.Scale(11);
    DrawChevronDown(canvas, {x, canvas.GetCenter().y}, 4.2, GetGlyphColor(nState));
}

// Check marks

static void DrawCheckMark(Canvas& canvas, Shape shape, Mark mark, State state)
{
    const Canvas::CDot center = canvas.GetCenter();
    // A mark that can be changed turns the whole shape to the accent colour, with the mark itself
    // in the surface colour. Without a mark, or when disabled, the tables by state decide.
    const bool bAccent = mark != NO_MARK && state != DISABLED;
    constexpr uint32_t GROUNDS[] = {Palette::SURFACE, Palette::SURFACE, Palette::PRESSED, Palette::WINDOW};
    constexpr uint32_t EDGES[] = {Palette::STRONG_LINE, Palette::ACCENT, Palette::ACCENT, Palette::LINE};
    const uint32_t nAccent = state == PRESSED ? Palette::ACCENT_PRESSED : Palette::ACCENT;
    const uint32_t nGround = bAccent ? nAccent : GROUNDS[state];
    const uint32_t nEdge = bAccent ? nAccent : EDGES[state];
    // The second colour shows only for a disabled mark, because without a mark nothing is drawn in
    // it.
    const uint32_t nMark = bAccent ? Palette::SURFACE : Palette::DISABLED;
    if (shape == CIRCLE)
    {
        canvas.DrawDisc(center, 8, nGround, nEdge);
        if (mark != NO_MARK)
            canvas.FillCircle(center, 3, nMark);
        return;
    }
    // The side is in device pixels because it also serves to centre the box. At scale 1 in a
    // rectangle of 20 x 20 the box begins at (20 - 16) / 2 = 2.
    const int nSide = canvas.Scale(16);
    canvas.DrawBox((canvas.GetWidth() - nSide) / 2, (canvas.GetHeight() - nSide) / 2, nSide, nSide, 3, nGround, nEdge);
    if (mark == MARKED)
        canvas.DrawGlyph(center, {{-4.4, 0}, {-0.9, 3.3}, {4.9, -3.3}}, 2, nMark);
    if (mark == PARTLY)
        canvas.DrawGlyph(center, {{-4, 0}, {4, 0}}, 2, nMark);
}

// Must be drawn before the box. At scale 1 its side of 20 reaches 2 pixels beyond the box of 16 on
// every side, and the box covers the rest.
static void DrawCheckBoxRing(Canvas& canvas, int nState)
{
    if (nState != HOT)
        return;
    const int nSide = canvas.Scale(20);
    canvas.FillRounded((canvas.GetWidth() - nSide) / 2, (canvas.GetHeight() - nSide) / 2, nSide, nSide, canvas.Scale(5),
                       Palette::RING);
}

// The eight frames are pairs, unmarked then marked, for each state in turn. Frame 5 is 5 / 2 = 2,
// pressed, and 5 % 2 = 1, marked.
static void DrawCheckBox(Canvas& canvas, int nFrame)
{
    DrawCheckBoxRing(canvas, nFrame / 2);
    DrawCheckMark(canvas, BOX, Mark(nFrame % 2), State(nFrame / 2));
}

// The third mark doesn't fit the pairs of DrawCheckBox, so it is a part of its own whose frame
// number is simply the state.
static void DrawPartlyChecked(Canvas& canvas, int nState)
{
    DrawCheckBoxRing(canvas, nState);
    DrawCheckMark(canvas, BOX, PARTLY, State(nState));
}

static void DrawRadioButton(Canvas& canvas, int nFrame)
{
    // Frames are numbered as in DrawCheckBox. The circle of radius 10 goes under the disc of
    // radius 8 and leaves a ring of 2 around it.
    if (nFrame / 2 == HOT)
        canvas.FillCircle(canvas.GetCenter(), 10, Palette::RING);
    DrawCheckMark(canvas, CIRCLE, Mark(nFrame % 2), State(nFrame / 2));
}

// The numbers follow ICON_NAMES, whose first three names stand in the order of Mark. A change to
// either order must be made in both; every number above PARTLY gives the lock.
void DrawIcon(Canvas& canvas, int nIcon)
{
    if (nIcon <= PARTLY)
        return DrawCheckMark(canvas, BOX, Mark(nIcon), NORMAL);
    const auto [x, y] = canvas.GetCenter();
    // The bow of the lock is a full circle. The body is drawn after it and hides its lower part,
    // so only the arch remains.
    canvas.DrawCircle({x, y - canvas.Scale(2)}, 2.7, 1.5, Palette::SECOND_TEXT);
    canvas.FillRounded(x - canvas.Scale(5), y - canvas.Scale(1), 2 * canvas.Scale(5), canvas.Scale(7),
                       canvas.Scale(1.5), Palette::SECOND_TEXT);
}

// Group boxes: one frame, its upper edge in the middle of the line that holds the caption

static void DrawGroupFrame(Canvas& canvas, int x, int nWidth)
{
    // Has to agree with DrawGroupTop, whose rectangle is a line of text plus 2 design pixels high
    // and has its line at half that height. With text 20 high at scale 1, both give 22 / 2 = 11;
    // if one changes alone, the upper edge breaks at the corners.
    const int nTop = (GetTextHeight() + canvas.Scale(2)) / 2;
    canvas.DrawFrame(x, nTop, nWidth, canvas.GetHeight() - nTop, canvas.Scale(RADIUS), canvas.GetHairline(),
                     Palette::LINE);
}

static void DrawGroupLeft(Canvas& canvas, int)
{
    // The frame is four times as wide as the rectangle, so its right end and corners fall outside
    // and are cut off. A width of 4 gives a frame from 0 to 16.
    DrawGroupFrame(canvas, 0, 4 * canvas.GetWidth());   // only its left end lies in the rectangle
}

static void DrawGroupRight(Canvas& canvas, int)
{
    // The mirror image of the left side: with a width of 4 the frame runs from -12 to 4, so its
    // right edge is the rectangle's.
    DrawGroupFrame(canvas, -3 * canvas.GetWidth(), 4 * canvas.GetWidth());
}

// Joins the upper ends of the left and right borders. The height already includes the line of
// text, through TEXT_HIGH, so its half is the middle of the caption.
static void DrawGroupTop(Canvas& canvas, int)
{
    canvas.FillRect(0, canvas.GetHeight() / 2, canvas.GetWidth(), canvas.GetHairline(), Palette::LINE);
}

// The lowest hairline of the rectangle, where the frames of the left and right borders end as
// well.
static void DrawGroupBottom(Canvas& canvas, int)
{
    const int n = canvas.GetHairline();
    canvas.FillRect(0, canvas.GetHeight() - n, canvas.GetWidth(), n, Palette::LINE);
}

// Paints over the upper edge of the frame in the window's colour, from 4 pixels inside either end.
// A rectangle 80 wide is filled from 4 to 76.
static void DrawGroupCaption(Canvas& canvas, int)
{
    // The rectangle reaches 10 pixels beyond the text at every scale; 6 of them interrupt the line.
    canvas.FillRect(4, 0, canvas.GetWidth() - 8, canvas.GetHeight(), Palette::WINDOW);
}

// Scroll bars, sliders, progress

static void DrawSurface(Canvas& canvas, int)
{
    canvas.Fill(Palette::SURFACE);
}

// A bar along the rectangle, as thick as said, or as the rectangle less a margin.
static void DrawBar(Canvas& canvas, bool bVertical, int nThickness, uint32_t nColor)
{
    // The thickness replaces the side across the bar and the other side is taken whole, so one
    // centring formula serves both directions.
    const int nWidth = bVertical ? nThickness : canvas.GetWidth();
    const int nHeight = bVertical ? canvas.GetHeight() : nThickness;
    canvas.FillRounded((canvas.GetWidth() - nWidth) / 2, (canvas.GetHeight() - nHeight) / 2, nWidth, nHeight,
                       nThickness / 2.0, nColor);
}

// The direction is a template argument because a Part holds a plain function pointer that receives
// only the canvas and the state.
template <bool VERTICAL>
static void DrawScrollHandle(Canvas& canvas, int nState)
{
    constexpr uint32_t COLORS[] = {Palette::BAR, Palette::STRONG_LINE, Palette::SECOND_TEXT, Palette::LINE};
    // The side across the bar. At scale 1 a bar 12 wide gets a handle 8 thick, with 2 free on each
    // side.
    const int nThickness = VERTICAL ? canvas.GetWidth() : canvas.GetHeight();
    DrawBar(canvas, VERTICAL, nThickness - canvas.Scale(4), COLORS[nState]);
}

// X and Y give the direction as a unit vector. The tip lies 2 along it, and the base lies 2 behind
// the centre and reaches 3 to either side. For <0, -1>, up, the points are (0, -2), (-3, 2) and
// (3, 2); for <1, 0>, right, they are (2, 0), (-2, 3) and (-2, -3).
template <int X, int Y>
static void DrawScrollArrow(Canvas& canvas, int nState)
{
    constexpr uint32_t COLORS[] = {Palette::STRONG_LINE, Palette::SECOND_TEXT, Palette::TEXT, Palette::LINE};
    canvas.FillGlyph(canvas.GetCenter(),
                     {{2.0 * X, 2.0 * Y}, {-2.0 * X + 3 * Y, -2.0 * Y + 3 * X}, {-2.0 * X - 3 * Y, -2.0 * Y - 3 * X}},
                     COLORS[nState]);
}

template <bool VERTICAL>
static void DrawSliderTrack(Canvas& canvas, int)
{
    DrawBar(canvas, VERTICAL, canvas.Scale(4), Palette::LINE);
}

// As thick as the track, so that it covers the track exactly along its own length. It has two
// states of its own, hence the short table.
static void DrawSliderFront(Canvas& canvas, int nState)
{
    constexpr uint32_t COLORS[] = {Palette::ACCENT, Palette::DISABLED};   // 1: disabled
    DrawBar(canvas, false, canvas.Scale(4), COLORS[nState]);
}

static void DrawSliderHandle(Canvas& canvas, int nState)
{
    constexpr uint32_t GROUNDS[] = {Palette::SURFACE, Palette::SURFACE, Palette::PRESSED, Palette::WINDOW};
    constexpr uint32_t EDGES[] = {Palette::STRONG_LINE, Palette::ACCENT, Palette::ACCENT, Palette::LINE};
    // All states but hot need one disc, which at radius 9 just fills the design size of 18.
    if (nState != HOT)
        return canvas.DrawDisc(canvas.GetCenter(), 9, GROUNDS[nState], EDGES[nState]);
    // The hot handle is a disc in the ring colour with a smaller one over it, which leaves a band
    // 3 wide between the radii 6 and 9.
    canvas.DrawDisc(canvas.GetCenter(), 9, Palette::RING, EDGES[nState]);
    canvas.FillCircle(canvas.GetCenter(), 6, GROUNDS[nState]);
}

static void DrawProgressBack(Canvas& canvas, int)
{
    DrawBar(canvas, false, canvas.Scale(6), Palette::LINE);
}

// Must keep the thickness of DrawProgressBack, or the back would show along the sides of the
// front.
static void DrawProgressFront(Canvas& canvas, int)
{
    DrawBar(canvas, false, canvas.Scale(6), Palette::ACCENT);
}

// Tabs, lists and trees

template <int SELECTED>
static void DrawTab(Canvas& canvas, int nState)
{
    // The entries for tabs promise an opaque rectangle, so the whole of it is filled before the
    // line is added.
    canvas.Fill(Palette::WINDOW);
    const int n = canvas.Scale(2);
    // The two kinds of tabs number their states differently: the selected one is 2 in "Tab" and 1
    // in "SplitViewTab". The other states look alike.
    if (nState == SELECTED)
        canvas.FillRect(0, canvas.GetHeight() - n, canvas.GetWidth(), n, Palette::ACCENT);
}

// Three states in an order of their own, so the values of State don't apply here.
static void DrawRow(Canvas& canvas, int nState)
{
    constexpr uint32_t COLORS[] = {Palette::SELECTION, Palette::SOFT_LINE, Palette::HOT};   // 1: without the focus
    canvas.Fill(COLORS[nState]);
}

// As round a field, with the corners of a list. Rows begin close beside it.
static void DrawListRing(Canvas& canvas, int)
{
    // Two frames, each a hairline thick and without rounding, the second directly inside the
    // first.
    const int n = canvas.GetHairline();
    canvas.DrawFrame(0, 0, canvas.GetWidth(), canvas.GetHeight(), 0, n, Palette::ACCENT);
    canvas.DrawFrame(n, n, canvas.GetWidth() - 2 * n, canvas.GetHeight() - 2 * n, 0, n, Palette::RING);
}

static void DrawHeader(Canvas& canvas, int nState)
{
    constexpr uint32_t COLORS[] = {Palette::HEADER, Palette::HOT, Palette::PRESSED};
    const int n = canvas.GetHairline();
    // The fill comes first as it covers everything. The lower line comes last and runs through the
    // foot of the separator at the right.
    canvas.Fill(COLORS[nState]);
    canvas.FillRect(canvas.GetWidth() - n, 0, n, canvas.GetHeight(), Palette::SOFT_LINE);
    canvas.FillRect(0, canvas.GetHeight() - n, canvas.GetWidth(), n, Palette::LINE);
}

static void DrawSortArrow(Canvas& canvas, int nState)
{
    // The sign turns the triangle over. State 0 gives (-4, 2.5), (0, -2.5), (4, 2.5), which points
    // up; the other state points down.
    const double y = nState == 0 ? 2.5 : -2.5;
    canvas.FillGlyph(canvas.GetCenter(), {{-4, y}, {0, -y}, {4, y}}, Palette::SECOND_TEXT);
}

// Both states in the table look the same. The fill is mostly transparent so that the rows below
// stay readable, while the frame is solid.
static void DrawLasso(Canvas& canvas, int)
{
    canvas.Fill(Palette::ACCENT, 0.2);
    canvas.DrawFrame(0, 0, canvas.GetWidth(), canvas.GetHeight(), 0, canvas.GetHairline(), Palette::ACCENT);
}

static void DrawFindBar(Canvas& canvas, int)
{
    canvas.Fill(Palette::WINDOW);
    canvas.FillRect(0, 0, canvas.GetWidth(), canvas.GetHairline(), Palette::LINE);
}

static void DrawExpandButton(Canvas& canvas, int nState)
{
    if (nState == 1)
        return DrawChevronDown(canvas, canvas.GetCenter(), 3.6, Palette::SECOND_TEXT);
    // The chevron of the other state turned by a quarter: its half width of 3.6 now runs along y,
    // and half of that, 1.8, along x.
    canvas.DrawGlyph(canvas.GetCenter(), {{-1.8, -3.6}, {1.8, 0}, {-1.8, 3.6}}, 1.25, Palette::SECOND_TEXT);
}

static void DrawSpinUp(Canvas& canvas, int nState)
{
    DrawChevronUp(canvas, canvas.GetCenter(), 3, GetGlyphColor(nState));
}

static void DrawSpinDown(Canvas& canvas, int nState)
{
    DrawChevronDown(canvas, canvas.GetCenter(), 3, GetGlyphColor(nState));
}

// The search field

static void DrawSearchField(Canvas& canvas, int)
{
    DrawField(canvas, Palette::SURFACE, Palette::LINE);
}

static void DrawMenuGlyph(Canvas& canvas, int nState)
{
    const int nWidth = canvas.Scale(10);
    const int nHeight = canvas.Scale(1.5);
    // The distance is scaled once and then multiplied, so the outer lines lie equally far from the
    // middle one at every scale.
    for (const int nLine : {-1, 0, 1})
        canvas.FillRect((canvas.GetWidth() - nWidth) / 2, (canvas.GetHeight() - nHeight) / 2 + nLine * canvas.Scale(4),
                        nWidth, nHeight, GetGlyphColor(nState));
}

static void DrawMagnifier(Canvas& canvas, int nState)
{
    const auto [x, y] = canvas.GetCenter();
    // The lens is moved up and to the left by 1 to make room for the handle. The handle starts on
    // its rim: at 45 degrees the radius of 4 reaches 4 x 0.707 = 2.83, less the shift of 1 about
    // 1.8.
    canvas.DrawCircle({x - canvas.Scale(1), y - canvas.Scale(1)}, 4, 1.25, GetGlyphColor(nState));
    canvas.DrawGlyph({x, y}, {{1.8, 1.8}, {6, 6}}, 1.25, GetGlyphColor(nState));
}

// Pictures of the options tree: a check box and a radio button, then what a click on the row does.
static void DrawOptionPicture(Canvas& canvas, int nFrame)
{
    const Canvas::CDot center = canvas.GetCenter();
    // The frames are numbers of pictures, not states. Frames 0 and 1 reach the default branch and
    // draw nothing; 2 and 3 as well as 4 and 5 are pairs without and with a mark.
    switch (nFrame)
    {
    case 2:
    case 3:
        return DrawCheckMark(canvas, BOX, Mark(nFrame - 2), NORMAL);
    case 4:
    case 5:
        return DrawCheckMark(canvas, CIRCLE, Mark(nFrame - 4), NORMAL);
    case 6:   // does something
        return canvas.FillGlyph(center, {{-2.5, -4.5}, {3.5, 0}, {-2.5, 4.5}}, Palette::ACCENT);
    case 7:   // opens a menu
        return DrawChevronDown(canvas, center, 4.2, Palette::ACCENT);
    case 8:   // edits a text: a pen
        // A thick stroke from the lower left to the upper right is the shaft, and the small
        // triangle at its lower end is the point.
        canvas.DrawGlyph(center, {{-3.2, 3.2}, {3.8, -3.8}}, 3, Palette::ACCENT);
        return canvas.FillGlyph(center, {{-5.5, 5.5}, {-4.6, 2.4}, {-2.4, 4.6}}, Palette::ACCENT);
    case 9:
        return canvas.FillCircle(center, 2, Palette::SECOND_TEXT);
    default:
        return;
    }
}

static void DrawTooltip(Canvas& canvas, int)
{
    const int n = canvas.GetHairline();
    // The edge is what the inner rectangle leaves uncovered, one hairline on each side. Together
    // both fills cover every pixel, as OPAQUE demands.
    canvas.Fill(Palette::STRONG_LINE);
    canvas.FillRect(n, n, canvas.GetWidth() - 2 * n, canvas.GetHeight() - 2 * n, Palette::WINDOW);
}

// What is missing here is missing on purpose: the controls then use colours, which stay sharp and fast.
std::span<const Part> GetParts()
{
    // Each entry gives section, item, number of states, design size, drawing function and flags.
    // The number of states is the only bound on the indexes the function sees, so it must not
    // exceed the function's tables. Names have to be unique whatever their case, as SkinService
    // keeps only the first of two equal ones.
    static constexpr Part PARTS[] = {
        {L"Frame", L"Button", 4, {75, 23}, DrawButton},
        {L"Frame", L"FocusRing", 1, {16, 16}, DrawFocusRing},
        {L"Frame", L"CheckBox", 8, {20, 20}, DrawCheckBox},
        {L"Frame", L"PartlyChecked", 4, {20, 20}, DrawPartlyChecked},
        {L"Frame", L"RadioButton", 8, {20, 20}, DrawRadioButton},
        {L"Frame", L"ComboBox", 4, {16, 16}, DrawComboArrow},
        {L"Frame::Edit", L"Background", 4, {16, 16}, DrawEditBackground},
        {L"Frame::ComboBox", L"Background", 4, {16, 16}, DrawComboBackground},
        {L"UpDown", L"Up", 4, {16, 11}, DrawSpinUp},
        {L"UpDown", L"Down", 4, {16, 11}, DrawSpinDown},
        {L"Groupbox", L"LeftBorder", 1, {4, 4}, DrawGroupLeft},
        {L"Groupbox", L"RightBorder", 1, {4, 4}, DrawGroupRight},
        {L"Groupbox", L"TopBorder", 1, {4, 2}, DrawGroupTop, Part::TEXT_HIGH},
        {L"Groupbox", L"BottomBorder", 1, {4, 4}, DrawGroupBottom},
        {L"Groupbox", L"CaptionArea", 1, {4, 4}, DrawGroupCaption},
        {L"ProgressBar", L"Back", 1, {16, 6}, DrawProgressBack},
        {L"ProgressBar", L"Front", 1, {16, 6}, DrawProgressFront},
        {L"Scrollbar", L"VerticalBackground", 1, {12, 12}, DrawSurface, Part::OPAQUE},
        {L"Scrollbar", L"HorizontalBackground", 1, {12, 12}, DrawSurface, Part::OPAQUE},
        {L"Scrollbar", L"Stump", 1, {12, 12}, DrawSurface, Part::OPAQUE},
        {L"Scrollbar", L"VerticalHandle", 4, {12, 16}, DrawScrollHandle<true>},
        {L"Scrollbar", L"HorizontalHandle", 4, {16, 12}, DrawScrollHandle<false>},
        {L"Scrollbar", L"VerticalUpArrowGlyph", 4, {12, 12}, DrawScrollArrow<0, -1>},
        {L"Scrollbar", L"VerticalDownArrowGlyph", 4, {12, 12}, DrawScrollArrow<0, 1>},
        {L"Scrollbar", L"HorizontalLeftArrowGlyph", 4, {12, 12}, DrawScrollArrow<-1, 0>},
        {L"Scrollbar", L"HorizontalRightArrowGlyph", 4, {12, 12}, DrawScrollArrow<1, 0>},
        {L"Slider", L"VerticalBackground", 1, {18, 18}, DrawSliderTrack<true>},
        {L"Slider", L"HorizontalBackground", 1, {18, 18}, DrawSliderTrack<false>},
        {L"Slider", L"HorizontalFront", 2, {18, 18}, DrawSliderFront},
        {L"Slider", L"VerticalHandle", 4, {18, 18}, DrawSliderHandle},
        {L"Slider", L"HorizontalHandle", 4, {18, 18}, DrawSliderHandle},
        {L"Tab", L"Button", 3, {16, 8}, DrawTab<2>, Part::OPAQUE | Part::TEXT_HIGH},
        {L"Tab", L"Close", 4, {16, 16}, DrawCross},
        {L"SplitViewTab", L"Button", 3, {16, 8}, DrawTab<1>, Part::OPAQUE | Part::TEXT_HIGH},
        {L"SplitViewTab", L"Close", 4, {16, 16}, DrawCross},
        {L"List", L"Selection", 3, {16, 16}, DrawRow, Part::OPAQUE},
        {L"List", L"FocusRing", 1, {16, 16}, DrawListRing},
        {L"List", L"HeaderBar", 3, {16, 16}, DrawHeader, Part::OPAQUE},
        {L"List", L"HeaderBarArrow", 2, {16, 16}, DrawSortArrow},
        {L"List", L"Lasso", 2, {16, 16}, DrawLasso},
        {L"List", L"InPlaceFindToolbar", 1, {16, 16}, DrawFindBar, Part::OPAQUE},
        {L"Tree", L"Selection", 3, {16, 16}, DrawRow, Part::OPAQUE},
        {L"Tree", L"ExpandButton", 2, {16, 16}, DrawExpandButton},
        {L"PlayerBar", L"Search", 1, {16, 16}, DrawSearchField},
        {L"PlayerBar", L"SearchMenuButton", 4, {16, 16}, DrawMenuGlyph},
        {L"PlayerBar", L"SearchClearButton", 4, {16, 16}, DrawCross},
        {L"PlayerBar", L"SearchGoButton", 4, {16, 16}, DrawMagnifier},
        {L"Art", L"OptionsTree", 10, {16, 16}, DrawOptionPicture},
        {L"Tooltip", L"Background", 1, {16, 16}, DrawTooltip, Part::OPAQUE},
    };
    // The table is static, so the span and references to its entries stay valid after the return;
    // each SkinElement keeps such a reference.
    return PARTS;
}
