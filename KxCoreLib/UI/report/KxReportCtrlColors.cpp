/*
 * Loads the colours of a report control from the skin and picks text and background colours by
 * cell format and state. The getters only read what Load has stored, so Load comes first and must
 * run again when the skin changes. They test the states one after another and the first match
 * wins, so the order of the tests is the ranking.
 */
#include "KxCoreLib/UI/report/KxReportCtrlColors.h"

#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxSkinColor.h"

void KxReportCtrlColors::Load(bool bTree)
{
    const struct
    {
        // A reference, so that the loop below writes straight into the member.
        uint32_t& m_nColor;
        int m_nIndex;
        int m_nTreeIndex;   // -1: as in a list
    } aColors[] = {{m_nText, KX_COLOR_ROW_TEXT, KX_COLOR_TREE_TEXT},
                   {m_nHighlightText, KX_COLOR_MARKED_TEXT, -1},
                   {m_nHighlightSelectedText, KX_COLOR_MARKED_SELECTED_TEXT, -1},
                   {m_nSelectedText, KX_COLOR_SELECTED_TEXT, KX_COLOR_TREE_SELECTED_TEXT},
                   {m_nHotText, KX_COLOR_HOT_TEXT, KX_COLOR_TREE_HOT_TEXT},
                   {m_nDisabledText, KX_COLOR_DISABLED_TEXT, -1},
                   {m_nBackground, KX_COLOR_GROUND, KX_COLOR_TREE_GROUND},
                   {m_nSelectedBackground, KX_COLOR_SELECTED_GROUND, KX_COLOR_TREE_SELECTED_GROUND},
                   {m_nAlternateBackground, KX_COLOR_ODD_GROUND, -1},
                   {m_nHotBackground, KX_COLOR_HOT_GROUND, KX_COLOR_TREE_HOT_GROUND},
                   {m_nHighlightBackground, KX_COLOR_MARKED_GROUND, -1},
                   {m_nDisabledBackground, KX_COLOR_DISABLED_GROUND, -1},
                   {m_nGridLine, KX_COLOR_GRID_LINE, KX_COLOR_TREE_GRID_LINE},
                   {m_nFrame, KX_COLOR_FRAME, -1}};
    // A tree takes its own colour where the table has one, and that lookup leaves out m_section.
    // The other entries use the section, in trees as well.
    for (const auto& color : aColors)
        color.m_nColor = bTree && color.m_nTreeIndex >= 0 ? KxTools::GetColor(color.m_nTreeIndex)
                                                          : KxTools::GetColor(color.m_nIndex, m_section);
}

uint32_t KxReportCtrlColors::GetTextColor(const KxReportCellFormat* pCell, const KxItemState& state) const
{
    // All bits set means that the cell has no colour of its own, so this value cannot serve as
    // one. A colour of its own beats even the disabled state.
    if (pCell && pCell->m_nTextColor != uint32_t(-1))
        return pCell->m_nTextColor;
    if (state.m_bDisabled)
        return m_nDisabledText;
    if (pCell && pCell->m_bHighlight)
        return state.m_bSelected ? m_nHighlightSelectedText : m_nHighlightText;
    if (state.m_bSelected)
        return m_nSelectedText;
    return state.m_bHot ? m_nHotText : m_nText;
}

uint32_t KxReportCtrlColors::GetRowBackgroundColor(int nIndex) const
{
    // Row 0 is plain, row 1 alternate. An index of -1, passed when there is no cell, gets the
    // plain background.
    return m_bAlternateRows && nIndex >= 0 && nIndex % 2 == 1 ? m_nAlternateBackground : m_nBackground;
}

// Each byte a little less than half way.
static uint32_t Blend(uint32_t nFrom, uint32_t nTo)
{
    uint32_t nBlend = 0;
    for (int nShift = 0; nShift < 32; nShift += 8)
    {
        const int nStart = int(nFrom >> nShift & 0xFF);
        const int nEnd = int(nTo >> nShift & 0xFF);
        // Signed, so that a byte can also fall: 0 to 255 gives 126, 200 to 100 gives 151. The
        // result stays between both ends and cannot spill into the next byte.
        nBlend |= uint32_t(nStart + (nEnd - nStart) * 127 / 256) << nShift;
    }
    return nBlend;
}

uint32_t KxReportCtrlColors::GetItemBackgroundColor(const KxReportCellFormat* pCell, const KxItemState& state) const
{
    if (state.m_bDisabled)
        return m_nDisabledBackground;
    // Without a cell nothing is known of the focus, and the full colour is used.
    if (state.m_bSelected)
        return pCell && !pCell->m_bFocused ? Blend(m_nBackground, m_nSelectedBackground) : m_nSelectedBackground;
    // Ranks below the selection here, whereas GetTextColor tests the highlight first and has a
    // separate colour for both together.
    if (pCell && pCell->m_bHighlight)
        return m_nHighlightBackground;
    return state.m_bHot ? m_nHotBackground : GetRowBackgroundColor(pCell ? pCell->m_nRow : -1);
}
