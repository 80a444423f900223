#include "KxCoreLib/UI/KxLayoutWnd.h"

#include "KxCoreLib/UI/CLayoutHelper.h"

#include <string_view>

bool KxLayoutWnd::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxLayoutWnd") || KxCoreWnd::IsKindOf(pClassName);
}

int KxLayoutWnd::GetControlHeight(const KxWndPtr& /*control*/, int /*nWidth*/)
{
    return 0;
}

int KxLayoutWnd::GetControlWidth(const KxWndPtr& /*control*/)
{
    return 0;
}

bool KxLayoutWnd::SetControlRect(const KxWndPtr& /*control*/, KxRect /*rect*/, bool /*bPlaceLabels*/)
{
    return false;
}

void KxLayoutWnd::PlaceAttachedLabels(const KxWndPtr& /*control*/, CLayoutHelper* /*pLayout*/) {}

KxSize KxLayoutWnd::CalcWindowSize(KxSize& /*size*/, bool /*bAddMargin*/, bool /*bScaleInput*/)
{
    return {};
}

void KxLayoutWnd::RecalcLayout(bool /*bForce*/) {}

int KxLayoutWnd::GetSpacing(int /*nCount*/)
{
    return 0;
}

int KxLayoutWnd::GetItemsExtent(int /*nCount*/, int /*nSize*/, int /*nSpacing*/)
{
    return 0;
}

int KxLayoutWnd::GetTextLinesHeight(int /*nLines*/)
{
    return 0;
}

int KxLayoutWnd::GetLabelHeight()
{
    return 0;
}

int KxLayoutWnd::GetTextBoxHeight(int /*nLines*/)
{
    return 0;
}

int KxLayoutWnd::GetPaddedTextWidth(const KxString& /*text*/)
{
    return 0;
}

int KxLayoutWnd::GetDefaultButtonHeight()
{
    return 0;
}

int KxLayoutWnd::GetDefaultRowHeight()
{
    return 0;
}

int KxLayoutWnd::GetSmallButtonHeight()
{
    return 0;
}

int KxLayoutWnd::GetDefaultButtonWidth(const KxString& /*text*/)
{
    return 0;
}

int KxLayoutWnd::GetGroupBoxExtraHeight()
{
    return 0;
}

CLayoutHelper KxLayoutWnd::CreateLayoutForWidth(int nWidth, bool /*bBare*/)
{
    return CLayoutHelper(KxSize{nWidth, 65536});
}

KxSize KxLayoutWnd::CalcLayoutSize(const KxSize* /*pMaximum*/, int /*nSpacing*/)
{
    return {};
}

int KxLayoutWnd::FitWindowToLayout(CLayoutHelper& /*layout*/, bool /*bResize*/)
{
    return 0;
}

void KxLayoutWnd::PlaceControlFill(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/) {}

void KxLayoutWnd::PlaceControlLeft(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/, int /*nSpacing*/,
                                   int /*nMode*/)
{
}

void KxLayoutWnd::PlaceControlRight(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/, int /*nSpacing*/,
                                    int /*nMode*/)
{
}

void KxLayoutWnd::PlaceControlTop(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/, int /*nSpacing*/,
                                  int /*nMode*/)
{
}

void KxLayoutWnd::PlaceControlTopLeft(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/, int /*nSpacing*/) {}

void KxLayoutWnd::PlaceControlTopRight(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/, int /*nSpacing*/) {}

void KxLayoutWnd::PlaceControlBottom(const KxWndPtr& /*control*/, CLayoutHelper& /*layout*/, int /*nSpacing*/) {}

void KxLayoutWnd::PlaceLabelAndControl(const KxWndPtr& /*label*/, const KxWndPtr& /*control*/,
                                       CLayoutHelper& /*layout*/, int /*nSpacing*/, int /*nMinimumLabelWidth*/)
{
}

void KxLayoutWnd::PlaceControlPairTop(const KxWndPtr& /*first*/, const KxWndPtr& /*second*/, CLayoutHelper& /*layout*/,
                                      int /*nSpacing*/)
{
}

void KxLayoutWnd::PlaceControlPairBottom(const KxWndPtr& /*first*/, const KxWndPtr& /*second*/,
                                         CLayoutHelper& /*layout*/, int /*nSpacing*/)
{
}

void KxLayoutWnd::PlaceLabelAndLine(const KxWndPtr& /*label*/, const KxWndPtr& /*line*/, CLayoutHelper& /*layout*/,
                                    int /*nSpacing*/)
{
}

void KxLayoutWnd::PlaceGroupBox(const KxWndPtr& /*groupBox*/, CLayoutHelper& /*layout*/) {}
