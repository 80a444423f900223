#include "KxCoreLib/UI/report/KxTreeReportCtrlItem.h"

#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/report/KxReportCtrlData.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"

#include <algorithm>
#include <cmath>

// What stands beside the text: button, image and gaps. At scale 1.
static constexpr int PARTS_WIDTH = 44;
static constexpr int MAX_WIDTH = 640;

static constexpr wchar_t FIRST_WIDE_LETTER = 0x1100;   // of the scripts of East Asia, roughly

int KxTreeReportCtrlItem::GetPreferredWidth(bool bExact, bool bBare)
{
    return std::clamp(GetTextWidth(bExact) + (bBare ? 0 : ScaleForDPI(PARTS_WIDTH)), 0, ScaleForDPI(MAX_WIDTH));
}

int KxTreeReportCtrlItem::GetTextWidth(bool bExact)
{
    KxString text;
    GetText(text, 0);
    IKxFontManager* pFonts = bExact ? KxImageApp::GetFontManager() : nullptr;
    if (pFonts)
        return pFonts->GetTextExtent(text, m_pData->GetItemFont(), KX_TEXT_ONE_LINE | KX_TEXT_PLAIN, -1).cx;
    const auto isWide = [](wchar_t ch) { return ch >= FIRST_WIDE_LETTER; };
    const wchar_t* pText = text;
    const auto nLetters = text.GetLength() + std::count_if(pText, pText + text.GetLength(), isWide);
    return int(std::lround(m_pData->GetItemFontMetric2() * double(nLetters) * 1.1));
}
