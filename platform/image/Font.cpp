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
    KxStringData* old = KxStringData::FromText(pString);
    pString = old->m_pManager->CreateString(text.c_str(), int(text.size()), -1, false, true, true);
    KxStringData::Release(old);
}

double GetPixelSize(double height, double scale)
{
    const double pixels = height < 0 ? -height * PIXELS_PER_POINT : height;
    return std::clamp(pixels * scale, 1.0, LARGEST_SIZE);
}

}   // namespace

FontProperties FontProperties::Read(const KxFontData& data)
{
    FontProperties result;
    if (data.m_pTypeName && *data.m_pTypeName)
        result.m_family = data.m_pTypeName;
    if (std::isfinite(data.m_nHeight) && data.m_nHeight != 0)
        result.m_nHeight = data.m_nHeight;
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
    data.m_nHeight = m_nHeight;
    data.m_nWeight = m_nWeight;
    data.m_bItalic = m_bItalic;
    data.m_bStrikeout = m_bStrikeout;
    data.m_nIntraLineTrim = m_nIntraLineTrim;
    data.m_nFlags = m_nFlags;
}

Font::Font(const FontProperties& properties, PangoContext* pContext, double scale)
    : m_properties(properties),
      m_nSize(GetPixelSize(properties.m_nHeight, scale)),
      m_pDescription(pango_font_description_new())
{
    pango_font_description_set_family(m_pDescription, ToUTF8(properties.m_family).c_str());
    pango_font_description_set_absolute_size(m_pDescription, m_nSize * PANGO_SCALE);
    pango_font_description_set_weight(m_pDescription, PangoWeight(std::clamp(properties.m_nWeight, 100, 1000)));
    pango_font_description_set_style(m_pDescription, properties.m_bItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);

    PangoFontMetrics* metrics = pango_context_get_metrics(pContext, m_pDescription, nullptr);
    m_nAscent = pango_font_metrics_get_ascent(metrics) / (m_nSize * PANGO_SCALE);
    m_nDescent = pango_font_metrics_get_descent(metrics) / (m_nSize * PANGO_SCALE);
    m_nAverageWidth = std::max(1, PANGO_PIXELS(pango_font_metrics_get_approximate_char_width(metrics)));
    pango_font_metrics_unref(metrics);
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

int Font::GetLineHeight(double nSize)
{
    return std::max(1, int(std::lround(nSize * 20 / 13)));
}

int Font::GetBaseline(double nSize) const
{
    return int(std::lround((GetLineHeight(nSize) + (m_nAscent - m_nDescent) * nSize) / 2));
}
