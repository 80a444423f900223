/*
 * Carries font settings between KxFontData and FontProperties, and makes a Pango description and
 * its metrics from them. Read keeps the defaults where the name or height is unusable. The Font
 * constructor scales and limits the size but leaves the properties as given, so GetDescriptor
 * writes back unscaled values.
 */
#include "platform/image/Font.h"

#include "interfaces/IKxStringManager.h"
#include "interfaces/KxFontData.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr double PIXELS_PER_POINT = 96.0 / 72.0;
constexpr double LARGEST_SIZE = 1000;

// A string of another module is replaced through the manager that made it.
void SetText(const wchar_t*& pString, const std::wstring& text)
{
    // The old string has to stay until the new one exists, because its header holds the manager.
    // So pString must already point at a managed string on entry.
    KxStringData* pOld = KxStringData::FromText(pString);
    pString = pOld->m_pManager->CreateString(text.c_str(), int(text.size()), -1, false, true, true);
    KxStringData::Release(pOld);
}

double GetPixelSize(double fHeight, double fScale)
{
    // At scale 1.5 a height of -9 is 12 pixels and becomes 18. The lower limit of 1 also keeps the
    // constructor's divisions by the size away from zero.
    const double fPixels = fHeight < 0 ? -fHeight * PIXELS_PER_POINT : fHeight;
    return std::clamp(fPixels * fScale, 1.0, LARGEST_SIZE);
}

}   // namespace

FontProperties FontProperties::Read(const KxFontData& data)
{
    FontProperties result;
    if (data.m_pTypeName && *data.m_pTypeName)
        result.m_family = data.m_pTypeName;
    // A NaN would pass through the clamp in GetPixelSize unchanged.
    if (std::isfinite(data.m_nHeight) && data.m_nHeight != 0)
        result.m_fHeight = data.m_nHeight;
    result.m_nWeight = data.m_nWeight;
    result.m_bItalic = data.m_bItalic;
    result.m_bStrikeout = data.m_bStrikeout;
    result.m_nIntraLineTrim = data.m_nIntraLineTrim;
    result.m_nFlags = data.m_nFlags;
    return result;
}

void FontProperties::Write(KxFontData& data) const
{
    SetText(data.m_pTypeName, m_family);
    data.m_nHeight = m_fHeight;
    data.m_nWeight = m_nWeight;
    data.m_bItalic = m_bItalic;
    data.m_bStrikeout = m_bStrikeout;
    data.m_nIntraLineTrim = m_nIntraLineTrim;
    data.m_nFlags = m_nFlags;
}

Font::Font(const FontProperties& properties, PangoContext* pContext, double fScale)
    : m_properties(properties),
      m_fSize(GetPixelSize(properties.m_fHeight, fScale)),
      m_pDescription(pango_font_description_new())
{
    pango_font_description_set_family(m_pDescription, ToUTF8(properties.m_family).c_str());
    pango_font_description_set_absolute_size(m_pDescription, m_fSize * PANGO_SCALE);
    pango_font_description_set_weight(m_pDescription, PangoWeight(std::clamp(properties.m_nWeight, 100, 1000)));
    pango_font_description_set_style(m_pDescription, properties.m_bItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);

    PangoFontMetrics* pMetrics = pango_context_get_metrics(pContext, m_pDescription, nullptr);
    // Ascent and descent are kept per pixel of size, so that GetBaseline can scale them to
    // whatever size it is given.
    m_fAscent = pango_font_metrics_get_ascent(pMetrics) / (m_fSize * PANGO_SCALE);
    m_fDescent = pango_font_metrics_get_descent(pMetrics) / (m_fSize * PANGO_SCALE);
    m_nAverageWidth = std::max(1, PANGO_PIXELS(pango_font_metrics_get_approximate_char_width(pMetrics)));
    pango_font_metrics_unref(pMetrics);
}

Font::~Font()
{
    pango_font_description_free(m_pDescription);
}

bool Font::GetDescriptor(KxFontDescriptor* pDescriptor)
{
    if (!pDescriptor)
        return false;
    m_properties.Write(*GetKxFontData(pDescriptor));
    return true;
}

int Font::GetLineHeight(double fSize)
{
    return std::max(1, int(std::lround(fSize * 20 / 13)));
}

int Font::GetBaseline(double fSize) const
{
    // With size 13, ascent 1.0 and descent 0.25 the line is 20 high, and (20 + 0.75 * 13) / 2 =
    // 14.875 puts the baseline at 15.
    return int(std::lround((GetLineHeight(fSize) + (m_fAscent - m_fDescent) * fSize) / 2));
}
