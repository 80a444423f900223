/*
 * Works out how wide columns should be and applies the result. MeasureColumns takes the caption
 * and a sample of rows for each column and has ChooseWidth pick one width from them; SizeColumns
 * then spreads or shrinks these according to the mode and hands them to the header. Derived
 * controls steer this through small virtual methods, whose defaults measure no cells and ask for
 * no automatic sizing. UpdateContentWidth keeps the outcome as the right edge that GetMinItemWidth
 * answers.
 */
#include "KxCoreLib/UI/report/KxColumnReportCtrl.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <vector>

// Sizes at scale 1, but for the caption's.
static constexpr int CAPTION_MARGIN = 12;   // pixels
static constexpr int MAX_CELL_WIDTH = 350;
static constexpr int PERCENTILE_FROM = 80;
static constexpr int PERCENTILE_REACH = 16;
static constexpr double PERCENTILE = 0.85;

int KxColumnReportCtrl::MeasureCell(int /*nColumn*/, KxReportCtrlItem* /*pItem*/, IKxFont* /*pFont*/)
{
    return 0;
}

int KxColumnReportCtrl::GetFixedColumnWidth(int /*nColumn*/)
{
    return 0;
}

int KxColumnReportCtrl::GetColumnExtraWidth(int /*nColumn*/)
{
    return 0;
}

bool KxColumnReportCtrl::IsColumnWidthLocked(int /*nColumn*/)
{
    return false;
}

bool KxColumnReportCtrl::UsePercentileWidth()
{
    return true;
}

int KxColumnReportCtrl::GetMeasureSampleRows()
{
    return 50;
}

int KxColumnReportCtrl::GetCellMeasureWeight()
{
    return 400;
}

int KxColumnReportCtrl::GetAutoSizeMode()
{
    return -1;
}

bool KxColumnReportCtrl::SizeColumnsCustom(int /*nWidth*/)
{
    return false;
}

int KxColumnReportCtrl::GetMinItemWidth()
{
    return m_nColumnsWidth;
}

int KxColumnReportCtrl::GetUsableWidth(bool bReserveScrollBar)
{
    const KxRect view = GetViewRect(true);
    // When a bar is to be reserved but is not needed yet, its width is subtracted, so columns
    // still fit once it appears.
    return view.GetWidth() - (bReserveScrollBar && !IsVScrollbarNeeded(view) ? GetVerticalBarWidth() : 0);
}

void KxColumnReportCtrl::UpdateContentWidth(int nLeft, int nRight, bool bFillSingleColumn)
{
    m_nColumnsWidth = -1;
    const int nCount = HasColumns() ? GetColumnCount() : 0;
    if (nCount == 1 && bFillSingleColumn && !m_bHeaderVisible)
    {
        // The earlier value is put back afterwards, as the flag may have been set already by a
        // caller further out.
        const bool bSizing = std::exchange(m_bSizing, true);
        SetColumnWidth(0, std::max(nRight - nLeft - GetVerticalBarWidth(), 0));
        m_bSizing = bSizing;
    }
    // The column with the highest index need not be the rightmost one, so all are compared. The
    // header is asked directly because GetColumnRect would request a relayout from within the
    // layout.
    for (int n = 0; n < nCount; n++)
        m_nColumnsWidth = std::max(m_nColumnsWidth, m_pHeader->GetColumnRect(n, false).right);
}

// Measuring

namespace
{

// A font for as long as it measures.
class MeasuringFont
{
public:
    MeasuringFont(const KxFontDescriptor& descriptor)
        : m_pFonts(KxImageApp::GetFontManager()),
          m_pFont(m_pFonts ? m_pFonts->CreateFromDescriptor(&descriptor) : nullptr)
    {
    }
    ~MeasuringFont()
    {
        if (m_pFont)
            m_pFont->Release();
    }
    // A copy would release the same font twice.
    MeasuringFont(const MeasuringFont&) = delete;
    MeasuringFont& operator=(const MeasuringFont&) = delete;

    IKxFont* Get() const { return m_pFont; }
    int GetWidth(const KxString& text) const
    {
        return m_pFonts ? m_pFonts->GetTextExtent(text, m_pFont, KX_TEXT_ONE_LINE | KX_TEXT_PLAIN, INT_MAX).cx : 0;
    }

private:
    IKxFontManager* m_pFonts;
    IKxFont* m_pFont;
};

}   // namespace

// The caption's width comes first.
static int ChooseWidth(std::vector<int> widths, bool bPercentile)
{
    // Has to be read before the sort moves it. The vector must not be empty.
    const int nCaption = widths.front();
    std::sort(widths.begin(), widths.end());
    const int nWidest = widths.back();
    if (!bPercentile || nWidest <= ScaleForDPI(PERCENTILE_FROM))
        return nWidest;
    // At scale 1, ten widths ending in 80, 80, 300 give index 8 and thus 80, since 300 is not
    // below 80 + 16; a widest of 90 would be kept. The result is at least as wide as the caption.
    const size_t nIndex = std::min(size_t(double(widths.size()) * PERCENTILE), widths.size() - 1);
    const int nWidth = nWidest < widths[nIndex] + ScaleForDPI(PERCENTILE_REACH) ? nWidest : widths[nIndex];
    return std::max(nWidth, nCaption);
}

bool KxColumnReportCtrl::MeasureColumns(KxNumberArray<int>& widths, KxNumberArray<int>& columns, int nFirst, int nLast,
                                        int* pWidth, int nMode)
{
    widths.RemoveAll();
    columns.RemoveAll();
    if (!HasColumns() || nFirst < 0)
        return false;
    // A width of -1 is replaced by the usable one and written back, because SizeColumns divides
    // that number afterwards.
    const int nWidth = pWidth && *pWidth != -1 ? *pWidth : GetUsableWidth(true);
    if (pWidth)
        *pWidth = nWidth;
    if (nWidth < 1 && nMode != KXCS_CONTENT)
        return false;

    KxFontDescriptor descriptor;
    if (IKxFont* pFont = GetItemFont())
        pFont->GetDescriptor(&descriptor);
    const MeasuringFont captionFont(descriptor);
    descriptor.m_nWeight = GetCellMeasureWeight();
    const MeasuringFont cellFont(descriptor);

    std::vector<std::vector<int>> candidates;
    for (int n = nFirst; n < GetColumnCount() && (nLast == -1 || n <= nLast); n++)
    {
        columns.Add(n);
        // The caption goes in first, where ChooseWidth looks for it, and keeps the list from being
        // empty.
        candidates.push_back({captionFont.GetWidth(GetColumnText(n)) + CAPTION_MARGIN});
    }
    // When several columns share the width, each cell is capped so that one long text does not
    // crowd out the others. A single column and the other modes have no cap.
    const bool bLimit = columns.GetCount() > 1 && (nMode == KXCS_FILL || nMode == KXCS_SHRINK);
    // 1000 rows and a sample of 50 give every 20th row, while 99 rows are all measured. One limit
    // of 1 prevents a division by zero, the other a loop that stands still.
    const int nStep = std::max(GetRowCount() / std::max(GetMeasureSampleRows(), 1), 1);
    for (int nRow = 0; nRow < GetRowCount(); nRow += nStep)
        for (int n = 0; n < columns.GetCount(); n++)
        {
            KxReportCtrlItem* pItem = GetFixedColumnWidth(columns[n]) < 1 ? GetItemAt(nRow) : nullptr;
            const int nCell = pItem ? MeasureCell(columns[n], pItem, cellFont.Get()) : 0;
            if (nCell > 0)
                candidates[size_t(n)].push_back(bLimit ? std::min(nCell, ScaleForDPI(MAX_CELL_WIDTH)) : nCell);
        }
    for (int n = 0; n < columns.GetCount(); n++)
    {
        const int nFixed = GetFixedColumnWidth(columns[n]);
        const int nColumn = nFixed >= 1 ? nFixed : ChooseWidth(candidates[size_t(n)], UsePercentileWidth());
        widths.Add(KxReportCtrlHeader::ClampWidth(nColumn + GetColumnExtraWidth(columns[n])));
    }
    return true;
}

// Makes all columns together as wide as the view. Without bGrow they only become narrower.
void KxColumnReportCtrl::FitWidths(KxNumberArray<int>& widths, const KxNumberArray<int>& columns, int nWidth,
                                   bool bGrow)
{
    int nSum = 0;
    int nFreeSum = 0;
    int nFree = 0;
    for (int n = 0; n < widths.GetCount(); n++)
    {
        nSum += widths[n];
        if (IsColumnWidthLocked(columns[n]))
            continue;
        nFree++;
        nFreeSum += widths[n];
    }
    const int nAvailable = nWidth - 1;
    if (nFree == 0 || (nSum <= nAvailable && !bGrow))
        return;
    for (int n = 0; n < widths.GetCount(); n++)
    {
        if (IsColumnWidthLocked(columns[n]))
            continue;
        // Growing adds the same number of pixels to each unlocked column; shrinking goes by
        // proportion. With 300 available, free widths 200 and 100 and a locked 100, the free ones
        // share 200 and become 133 and 67.
        if (nSum <= nAvailable)
            widths[n] += (nAvailable - nSum) / nFree;
        else
            widths[n] =
                std::max(0, int(std::floor(double(widths[n]) / nFreeSum * (nAvailable - (nSum - nFreeSum)) + 0.5)));
    }
    // The last one takes what the division leaves.
    const int nLast = widths.GetCount() - 1;
    int nBefore = 0;
    // Widths 100, 80 and 61 grown to 300 get 19 each, and the last then becomes 82 instead of 80.
    // If the others fill the room already, it is left alone.
    for (int n = 0; n < nLast; n++)
        nBefore += widths[n];
    if (nLast > 0 && nBefore < nAvailable)
        widths[nLast] = nAvailable - nBefore;
}

bool KxColumnReportCtrl::SizeColumns(int nFirst, int nLast, int nMode, int nWidth)
{
    if (!HasColumns() || nMode == -1 || !m_pHeader)
        return false;
    SetDataFlags(KXRD_CHANGED);
    bool bDone = false;
    if (nMode == KXCS_CUSTOM)
        bDone = SizeColumnsCustom(nWidth);
    else
    {
        KxNumberArray<int> widths;
        KxNumberArray<int> columns;
        bDone = MeasureColumns(widths, columns, nFirst, nLast, &nWidth, nMode);
        const int nCount = widths.GetCount();
        // Three columns in 100 get 33, 33 and 34. Fitting needs all columns measured, since a part
        // of them would otherwise be stretched over the whole width.
        if (nMode == KXCS_EQUAL)
            for (int n = 0; n < nCount; n++)
                widths[n] = n < nCount - 1 ? nWidth / nCount : nWidth - nWidth / nCount * (nCount - 1);
        else if (nMode != KXCS_CONTENT && nCount == GetColumnCount())
            FitWidths(widths, columns, nWidth, nMode == KXCS_FILL);
        for (int n = 0; n < nCount; n++)
            SetColumnWidth(columns[n], widths[n]);
    }
    m_pHeader->Redraw();
    if (!m_bDeleted)
        OnColumnsSized();
    return bDone;
}
