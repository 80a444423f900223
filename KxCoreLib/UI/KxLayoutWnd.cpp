/*
 * Lays out a window's children by cutting pieces off a CLayoutHelper. RecalcLayout hands one to
 * OnSize, whose overrides call the Place methods; these ask a control for its preferred size, take
 * a strip from the layout and pass it to SetControlRect. The order of calls therefore decides
 * where things stand, as each takes from what the earlier ones left. CalcLayoutSize runs the same
 * OnSize with m_bPlaceControls off, so one piece of code both measures and moves.
 */
#include "KxCoreLib/UI/KxLayoutWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"

#include <cmath>
#include <limits>
#include <string_view>

static constexpr int UNLIMITED = std::numeric_limits<int>::max();
static constexpr uint32_t SHOW_AND_KEEP_ORDER = POS_SHOW | POS_NO_ACTIVATE | POS_NO_ORDER;

static int GetStandardSpacing()
{
    return ScaleForDPI(8);
}

// Only -1 is replaced: 0 stays 0 and puts controls edge to edge.
static int ResolveSpacing(int nSpacing)
{
    return nSpacing == -1 ? GetStandardSpacing() : nSpacing;
}

bool KxLayoutWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxLayoutWnd") || KxCoreWnd::IsKindOf(pClassName);
}

void KxLayoutWnd::RecalcLayout(bool bForce)
{
    CLayoutHelper layout(GetWndClientRect(this));
    const KxRect client = layout.GetRemainingRect();
    // Holds back the first pass until the window has a real size. Once a pass has completed, tiny
    // sizes are laid out too.
    const bool bUnsized = m_nLayoutCount == 0 && (client.GetWidth() < 2 || client.GetHeight() < 2);
    if (!bForce && (m_state != KxWndState::Created || !CanLayout() || bUnsized))
        return;
    layout.SetSpacing(GetStandardSpacing());
    // The three handlers may delete this object, so the probe is asked after each and no member is
    // touched once it is gone.
    KxWndDeleteProbe probe(this);
    OnEvent16();
    if (!probe.IsDeleted())
        OnSize(&layout);
    if (!probe.IsDeleted())
        OnEvent18();
    if (probe.IsDeleted())
        return;
    Redraw();
    m_bLayoutPending = false;
    // Counted at the end, so m_nLayoutCount is still 0 throughout the first pass.
    m_nLayoutCount++;
}

int KxLayoutWnd::GetSpacing(int nCount)
{
    return nCount * GetStandardSpacing();
}

int KxLayoutWnd::GetItemsExtent(int nCount, int nSize, int nSpacing)
{
    // Spacing stands between items only: 3 items of 20 with spacing 8 give 60 + 16 = 76. The max
    // keeps a count of 0 from yielding a negative gap.
    return nCount * nSize + std::max(nCount - 1, 0) * nSpacing;
}

int KxLayoutWnd::GetTextLinesHeight(int nLines)
{
    return nLines * GetTextSize(L"").cy;
}

int KxLayoutWnd::GetLabelHeight()
{
    return GetTextLinesHeight(1) + ScaleForDPI(2);
}

int KxLayoutWnd::GetTextBoxHeight(int nLines)
{
    return GetTextLinesHeight(nLines) + ScaleForDPI(4) + ScaleForDPI(6);
}

int KxLayoutWnd::GetPaddedTextWidth(const KxString& text)
{
    return GetTextSize(text, nullptr, 0).cx + ScaleForDPI(32);
}

int KxLayoutWnd::GetDefaultButtonHeight()
{
    return GetButtonSize(L"", true, L"Frame", L"Button").cy;
}

int KxLayoutWnd::GetDefaultRowHeight()
{
    return GetDefaultButtonHeight();
}

int KxLayoutWnd::GetSmallButtonHeight()
{
    // Rounded to the nearest pixel: a default height of 23 gives 18.4 and so 18.
    return int(std::lround(0.8f * float(GetDefaultButtonHeight())));
}

int KxLayoutWnd::GetDefaultButtonWidth(const KxString& text)
{
    return GetButtonSize(text, true, L"Frame", L"Button").cx;
}

int KxLayoutWnd::GetGroupBoxExtraHeight()
{
    const KxRect borders = GetGroupboxBorders();
    // The height that PlaceGroupBox takes away from the content: the borders, plus one standard
    // spacing above and one below.
    return borders.top + borders.bottom + GetSpacing(2);
}

int KxLayoutWnd::GetControlHeight(const KxWndPtr& control, int nWidth)
{
    const int nHeight = control ? control->GetPreferredSize({nWidth, -1, KxSizeQuery::HEIGHT}).cy : -1;
    // No control, or one without a preference (-1), counts as a button in height. A height of 0 is
    // passed on, and PlaceControlTop and PlaceControlBottom then give the control an empty
    // rectangle.
    return nHeight == -1 ? GetDefaultButtonHeight() : nHeight;
}

int KxLayoutWnd::GetControlWidth(const KxWndPtr& control)
{
    return control ? control->GetPreferredSize({-1, -1, KxSizeQuery::WIDTH}).cx : -1;
}

bool KxLayoutWnd::SetControlRect(const KxWndPtr& control, KxRect rect, bool bPlaceLabels)
{
    if (!control)
        return false;
    CLayoutHelper layout(rect);
    // Labels come first and may take room from the layout; the control gets the rest. This also
    // happens while a layout is only measured, so an override of PlaceAttachedLabels must move its
    // labels only if m_bPlaceControls is set.
    if (bPlaceLabels)
        PlaceAttachedLabels(control, &layout);
    return m_bPlaceControls && control && control->SetWindowPos(layout.GetRemainingRect(), SHOW_AND_KEEP_ORDER, {});
}

void KxLayoutWnd::PlaceAttachedLabels(const KxWndPtr& /*control*/, CLayoutHelper* /*pLayout*/) {}

// Changes size in place and returns it too. With a spacing of 8 and borders of 1 on all sides, 200
// x 100 becomes 218 x 118: 2 for the borders and 16 for the margin.
KxSize KxLayoutWnd::CalcWindowSize(KxSize& size, bool bAddMargin, bool bScaleInput)
{
    KxRect borders = GetNonClientBorders();
    if (bScaleInput)
    {
        ScaleSizeForDPI(&size, 1);
        borders = ScaleRectForDPI(borders, 0);
    }
    // Not part of the scaling above, because GetSpacing already returns scaled pixels.
    const int nMargin = bAddMargin ? GetSpacing(2) : 0;
    size.cx += borders.left + borders.right + nMargin;
    size.cy += borders.top + borders.bottom + nMargin;
    return size;
}

CLayoutHelper KxLayoutWnd::CreateLayoutForWidth(int nWidth, bool bBare)
{
    constexpr int ENOUGH_HEIGHT = 65536;   // the caller reads the height that was used
    KxSize window{nWidth, 0};
    int nInset = 0;
    if (!bBare)
    {
        CalcWindowSize(window);
        // One spacing on the left; the other half of the margin from CalcWindowSize is left over
        // on the right.
        nInset = GetStandardSpacing();
    }
    // Raised but not lowered, so the widest of several layouts decides. The initial -1 gives way
    // to the first real width.
    m_preferredSize.cx = std::max(m_preferredSize.cx, window.cx);
    CLayoutHelper layout(KxRect::At({nInset, nInset}, {nWidth, ENOUGH_HEIGHT}));
    layout.SetSpacing(GetStandardSpacing());
    return layout;
}

KxSize KxLayoutWnd::CalcLayoutSize(const KxSize* pMaximum, int nSpacing)
{
    static constexpr int ENDLESS = UNLIMITED / 4;   // leaves room for what layouts add to it
    // A maximum of 0 or less means no limit.
    const auto GetLimit = [](int nMaximum) { return nMaximum > 0 ? std::min(nMaximum, ENDLESS) : ENDLESS; };
    const KxSize maximum = pMaximum ? *pMaximum : KxSize{};
    CLayoutHelper layout(KxSize{GetLimit(maximum.cx), GetLimit(maximum.cy)});
    layout.SetSpacing(GetStandardSpacing());
    // Saved and restored instead of simply set to true, so that a measurement inside another one
    // does not switch placing back on. OnSize has to place controls through SetControlRect for
    // this to hold them still.
    const bool bPlaceControls = std::exchange(m_bPlaceControls, false);
    OnSize(&layout);
    m_bPlaceControls = bPlaceControls;
    // The width is the given one or UNLIMITED, not a measured one. The height loses one spacing,
    // the one behind the last control: 56 used with a spacing of 8 gives 48. nSpacing should be
    // what that last control was placed with.
    return {maximum.cx > 0 ? maximum.cx : UNLIMITED, layout.GetUsedHeight(true) - ResolveSpacing(nSpacing)};
}

int KxLayoutWnd::FitWindowToLayout(CLayoutHelper& layout, bool bResize)
{
    KxSize used{0, layout.GetUsedHeight(true)};
    KxSize full{layout.GetWidthFraction(1, false), layout.GetHeightFraction(1, false)};
    CalcWindowSize(used, false, true);
    if (!bResize)
        return used.cy;
    CalcWindowSize(full, false, true);
    // The window grows but does not shrink. Both heights had the same borders added, so their
    // difference is what is lacking: 340 against 300 moves the bottom edge down by 40.
    if (used.cy > full.cy)
    {
        KxRect rect = GetWindowRect();
        rect.bottom += used.cy - full.cy;
        SetWindowPos(rect, 0, {});
    }
    return used.cy;
}

// Gives a piece of a column or row the control's own height or width, at its start or in its middle.
static void NarrowSpan(int& nLow, int& nHigh, int nSize, int nMode)
{
    // Centering 20 in a span from 0 to 50 leaves 30 free and gives 15 to 35. A control larger than
    // the span gets the whole span, so it does not reach into its neighbours.
    const int nFree = nHigh - nLow - nSize;
    if (nMode == KxLayoutWnd::PLACE_FILL || nFree <= 0)
        return;
    if (nMode == KxLayoutWnd::PLACE_CENTERED)
        nLow += nFree / 2;
    nHigh = nLow + nSize;
}

void KxLayoutWnd::PlaceControlFill(const KxWndPtr& control, CLayoutHelper& layout)
{
    SetControlRect(control, layout.GetRemainingRect(), true);
}

void KxLayoutWnd::PlaceControlLeft(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing, int nMode)
{
    KxRect rect = layout.TakeFromLeft(GetControlWidth(control), -1, ResolveSpacing(nSpacing));
    if (nMode != PLACE_FILL)
        NarrowSpan(rect.top, rect.bottom, GetControlHeight(control, UNLIMITED), nMode);
    SetControlRect(control, rect, true);
}

void KxLayoutWnd::PlaceControlRight(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing, int nMode)
{
    KxRect rect = layout.TakeFromRight(GetControlWidth(control), -1, ResolveSpacing(nSpacing));
    if (nMode != PLACE_FILL)
        NarrowSpan(rect.top, rect.bottom, GetControlHeight(control, UNLIMITED), nMode);
    SetControlRect(control, rect, true);
}

void KxLayoutWnd::PlaceControlTop(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing, int nMode)
{
    // Asked for the width that is left, as the height of a control may depend on it, for instance
    // with wrapped text.
    const int nHeight = GetControlHeight(control, layout.GetWidthFraction(1, true));
    if (nHeight < 1)
    {
        // Takes neither height nor spacing from the layout, so an empty control leaves no gap.
        SetControlRect(control, {}, true);
        return;
    }
    KxRect rect = layout.SplitTop(nHeight, ResolveSpacing(nSpacing)).GetRemainingRect();
    if (nMode != PLACE_FILL)
        NarrowSpan(rect.left, rect.right, GetControlWidth(control), nMode);
    SetControlRect(control, rect, true);
}

void KxLayoutWnd::PlaceControlTopLeft(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing)
{
    PlaceControlTop(control, layout, nSpacing, PLACE_OWN_SIZE);
}

void KxLayoutWnd::PlaceControlTopRight(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing)
{
    const int nHeight = GetControlHeight(control, layout.GetWidthFraction(1, true));
    CLayoutHelper row = layout.SplitTop(nHeight, ResolveSpacing(nSpacing));
    // The row already has the control's height, so there is nothing left to narrow.
    PlaceControlRight(control, row, -1, PLACE_FILL);
}

// Takes from the lower edge, so the control placed first stands lowest and later ones go above it.
void KxLayoutWnd::PlaceControlBottom(const KxWndPtr& control, CLayoutHelper& layout, int nSpacing)
{
    const int nHeight = GetControlHeight(control, layout.GetWidthFraction(1, true));
    if (nHeight < 1)
        SetControlRect(control, {}, true);
    else
        SetControlRect(control, layout.SplitBottom(nHeight, ResolveSpacing(nSpacing)).GetRemainingRect(), true);
}

void KxLayoutWnd::PlaceLabelAndControl(const KxWndPtr& label, const KxWndPtr& control, CLayoutHelper& layout,
                                       int nSpacing, int nMinimumLabelWidth)
{
    const int nLabelHeight = GetControlHeight(label, UNLIMITED);
    const int nControlHeight = GetControlHeight(control, UNLIMITED);
    CLayoutHelper row = layout.SplitTop(std::max(nLabelHeight, nControlHeight), ResolveSpacing(nSpacing));
    // A common minimum lines up the controls of several rows: labels of 60 and 75 with a minimum
    // of 90 both take 90. A label wider than that pushes its own control further right.
    const int nLabelWidth = std::max(GetControlWidth(label), nMinimumLabelWidth);
    CLayoutHelper labelPlace = row.SplitLeft(nLabelWidth, GetStandardSpacing());
    SetControlRect(label, labelPlace.TakeFromLeft(-1, nLabelHeight, 0, true), true);
    SetControlRect(control, row.TakeFromLeft(-1, nControlHeight, 0, true), true);
}

void KxLayoutWnd::PlaceControlPairTop(const KxWndPtr& first, const KxWndPtr& second, CLayoutHelper& layout,
                                      int nSpacing)
{
    // The small gap ties the two together; nSpacing applies behind the pair.
    PlaceControlTop(first, layout, ScaleForDPI(2), PLACE_FILL);
    PlaceControlTop(second, layout, nSpacing, PLACE_FILL);
}

void KxLayoutWnd::PlaceControlPairBottom(const KxWndPtr& first, const KxWndPtr& second, CLayoutHelper& layout,
                                         int nSpacing)
{
    // The second goes first because placing at the bottom works upwards; this way the first ends
    // up above it, as in PlaceControlPairTop.
    PlaceControlBottom(second, layout, ScaleForDPI(2));
    PlaceControlBottom(first, layout, nSpacing);
}

void KxLayoutWnd::PlaceLabelAndLine(const KxWndPtr& label, const KxWndPtr& line, CLayoutHelper& layout, int nSpacing)
{
    const int nHeight = GetControlHeight(label, layout.GetWidthFraction(1, true));
    CLayoutHelper row = layout.SplitTop(nHeight, ResolveSpacing(nSpacing));
    // The label has to be placed before the line, which gets the width that remains in the row.
    PlaceControlLeft(label, row, -1, PLACE_FILL);
    SetControlRect(line, row.GetCenteredRect(-1, ScaleForDPI(2)), true);
}

void KxLayoutWnd::PlaceGroupBox(const KxWndPtr& groupBox, CLayoutHelper& layout)
{
    // The box gets the whole rest before the layout is indented, so whatever is placed afterwards
    // lands inside its frame.
    SetControlRect(groupBox, layout.GetRemainingRect(), true);
    const KxRect borders = GetGroupboxBorders();
    layout.Indent(borders.left, borders.top, borders.right, borders.bottom);
    layout.IndentAll(GetStandardSpacing());
}
