/*
 * Checks how a form hands its controls space from a CLayoutHelper, how it measures itself without
 * moving them, and how left labels line up. Stub controls with fixed preferred sizes make each
 * expected edge a plain sum of sizes and gaps.
 */
#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/UI/KxControlsWnd.h"

#include <gtest/gtest.h>

namespace
{
// Ignores the query, so the size does not depend on the width on offer. Tests can change m_size
// between two layouts.
class Control : public KxControlWnd
{
public:
    explicit Control(KxSize size) : m_size(size) {}
    KxSize GetPreferredSize(const KxSizeQuery& /*query*/) override { return m_size; }

    KxSize m_size;
};

// A form as dialogs have it: a row with a caption, a field below, buttons at the bottom right.
class Form : public KxControlsWnd
{
public:
    void OnSize(CLayoutHelper* pLayout) override
    {
        // The order matters, as each call takes its strip from what the earlier ones left. A
        // spacing of -1 uses the layout's own gap of 8, and 0 leaves none.
        PlaceLabelAndControl(&m_label, &m_field, *pLayout, -1, 0);
        PlaceControlTop(&m_hidden, *pLayout, -1, PLACE_FILL);
        PlaceControlPairTop(&m_caption, &m_text, *pLayout, -1);
        PlaceControlBottom(&m_bottom, *pLayout, -1);
        PlaceControlLeft(&m_left, *pLayout, -1, PLACE_CENTERED);
        PlaceControlRight(&m_right, *pLayout, 0);
        PlaceControlFill(&m_rest, *pLayout);
    }

    Control m_label{{50, 11}};
    Control m_field{{10, 21}};
    Control m_hidden{{10, 0}};
    Control m_caption{{10, 12}};
    Control m_text{{10, 20}};
    Control m_bottom{{10, 30}};
    Control m_left{{40, 20}};
    Control m_right{{60, 20}};
    Control m_rest{{0, 0}};
};
}   // namespace

TEST(LayoutWnd, PlacesControlsBySideAndSize)
{
    Form form;
    CLayoutHelper layout(KxRect{0, 0, 300, 200});
    form.OnSize(&layout);
    EXPECT_EQ(form.m_label.GetRectInParent(), (KxRect{0, 5, 50, 16}));
    EXPECT_EQ(form.m_field.GetRectInParent(), (KxRect{58, 0, 300, 21}));
    EXPECT_TRUE(form.m_hidden.GetRectInParent().IsEmpty());
    // The hidden control has no height and costs no gap either, so the caption starts at 21 + 8 =
    // 29.
    EXPECT_EQ(form.m_caption.GetRectInParent(), (KxRect{0, 29, 300, 41}));
    EXPECT_EQ(form.m_text.GetRectInParent(), (KxRect{0, 43, 300, 63}));
    EXPECT_EQ(form.m_bottom.GetRectInParent(), (KxRect{0, 170, 300, 200}));
    // From 71 to 162 there are 91 rows, and (91 - 20) / 2 is cut to 35, so the top is 106.
    EXPECT_EQ(form.m_left.GetRectInParent(), (KxRect{0, 106, 40, 126}));
    EXPECT_EQ(form.m_right.GetRectInParent(), (KxRect{240, 71, 300, 91}));
    EXPECT_EQ(form.m_rest.GetRectInParent(), (KxRect{48, 71, 240, 162}));

    // Measuring moves nothing, also without any limit.
    form.m_text.m_size.cy = 50;
    const KxSize limit{400, 0};
    // The controls at the left and right add no height, while the gap after the bottom one counts.
    EXPECT_EQ(form.CalcLayoutSize(&limit, 0), (KxSize{400, 21 + 8 + 12 + 2 + 50 + 8 + 30 + 8}));
    form.CalcLayoutSize(nullptr, -1);
    EXPECT_EQ(form.m_text.GetRectInParent(), (KxRect{0, 43, 300, 63}));

    EXPECT_EQ(KxLayoutWnd::GetItemsExtent(0, 10, 8), 0);
    EXPECT_EQ(KxLayoutWnd::GetItemsExtent(3, 10, 8), 46);
}

TEST(LayoutWnd, LabelsMakeAColumn)
{
    KxControlsWnd form;
    Control first{{100, 20}};
    Control second{{100, 20}};
    Control shortLabel{{30, 12}};
    Control longLabel{{70, 12}};
    Control labelOfLabel{{20, 12}};
    for (Control* pControl : {&first, &second, &shortLabel, &longLabel, &labelOfLabel})
        form.AddControl(pControl, false);
    form.AttachLabel(&first, &shortLabel, KxCompositeWnd::LABEL_LEFT);
    form.AttachLabel(&second, &longLabel, KxCompositeWnd::LABEL_LEFT);
    form.AttachLabel(&shortLabel, &labelOfLabel, KxCompositeWnd::LABEL_LEFT_NEW_COLUMN);
    // The wider label sets the column for both controls. The chain on the first takes 20 + 8 + 30
    // = 58, which fits into 70.
    EXPECT_EQ(form.GetControlWidth(&first), 70 + 8 + 100);

    CLayoutHelper layout(KxRect{0, 0, 300, 200});
    form.PlaceControlTop(&first, layout, -1, KxLayoutWnd::PLACE_FILL);
    form.PlaceControlTop(&second, layout, -1, KxLayoutWnd::PLACE_FILL);
    EXPECT_EQ(first.GetRectInParent(), (KxRect{78, 0, 300, 20}));
    EXPECT_EQ(second.GetRectInParent(), (KxRect{78, 28, 300, 48}));
    EXPECT_EQ(labelOfLabel.GetRectInParent().left, 0);
    EXPECT_EQ(shortLabel.GetRectInParent().left, 28);
}
