#include "platform/tools/skin/Canvas.h"

#include <algorithm>
#include <cmath>

Canvas::Canvas(cairo_t* pCairo, int nWidth, int nHeight, double scale)
    : m_pCairo(pCairo), m_nWidth(nWidth), m_nHeight(nHeight), m_scale(scale), m_nHairline(std::max(1, int(scale)))
{
}

int Canvas::Scale(double designSize) const
{
    return int(std::lround(designSize * m_scale));
}

void Canvas::SetColor(uint32_t nColor, double opacity)
{
    cairo_set_source_rgba(m_pCairo, (nColor >> 16 & 0xFF) / 255.0, (nColor >> 8 & 0xFF) / 255.0,
                          (nColor & 0xFF) / 255.0, opacity);
}

void Canvas::Fill(uint32_t nColor, double opacity)
{
    SetColor(nColor, opacity);
    cairo_rectangle(m_pCairo, 0, 0, m_nWidth, m_nHeight);
    cairo_fill(m_pCairo);
}

void Canvas::FillRect(int x, int y, int nWidth, int nHeight, uint32_t nColor)
{
    SetColor(nColor);
    cairo_rectangle(m_pCairo, x, y, nWidth, nHeight);
    cairo_fill(m_pCairo);
}

void Canvas::AddRounded(double x, double y, double width, double height, double radius)
{
    if (width <= 0 || height <= 0)
        return;
    const double r = std::clamp(radius, 0.0, std::min(width, height) / 2);
    cairo_new_sub_path(m_pCairo);
    cairo_arc(m_pCairo, x + width - r, y + r, r, -M_PI / 2, 0);
    cairo_arc(m_pCairo, x + width - r, y + height - r, r, 0, M_PI / 2);
    cairo_arc(m_pCairo, x + r, y + height - r, r, M_PI / 2, M_PI);
    cairo_arc(m_pCairo, x + r, y + r, r, M_PI, M_PI * 3 / 2);
    cairo_close_path(m_pCairo);
}

void Canvas::FillRounded(double x, double y, double width, double height, double radius, uint32_t nColor)
{
    SetColor(nColor);
    AddRounded(x, y, width, height, radius);
    cairo_fill(m_pCairo);
}

void Canvas::DrawBox(int x, int y, int nWidth, int nHeight, double designRadius, uint32_t nColor, uint32_t nEdge)
{
    const double radius = designRadius * m_scale;
    const int n = m_nHairline;
    FillRounded(x, y, nWidth, nHeight, radius, nEdge);
    FillRounded(x + n, y + n, nWidth - 2 * n, nHeight - 2 * n, radius - n, nColor);
}

void Canvas::DrawFrame(int x, int y, int nWidth, int nHeight, double designRadius, uint32_t nColor)
{
    const double radius = designRadius * m_scale;
    const int n = m_nHairline;
    SetColor(nColor);
    AddRounded(x, y, nWidth, nHeight, radius);
    AddRounded(x + n, y + n, nWidth - 2 * n, nHeight - 2 * n, radius - n);
    cairo_set_fill_rule(m_pCairo, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_fill(m_pCairo);
    cairo_set_fill_rule(m_pCairo, CAIRO_FILL_RULE_WINDING);
}

void Canvas::AddPoints(Dot center, std::initializer_list<Dot> points)
{
    for (const Dot& dot : points)
        cairo_line_to(m_pCairo, center.x + dot.x * m_scale, center.y + dot.y * m_scale);
}

void Canvas::DrawGlyph(Dot center, std::initializer_list<Dot> points, double width, uint32_t nColor)
{
    SetColor(nColor);
    AddPoints(center, points);
    cairo_set_line_width(m_pCairo, width * m_scale);
    cairo_stroke(m_pCairo);
}

void Canvas::FillGlyph(Dot center, std::initializer_list<Dot> points, uint32_t nColor)
{
    SetColor(nColor);
    AddPoints(center, points);
    cairo_fill(m_pCairo);
}

void Canvas::FillCircle(Dot center, double designRadius, uint32_t nColor)
{
    SetColor(nColor);
    cairo_new_sub_path(m_pCairo);
    cairo_arc(m_pCairo, center.x, center.y, designRadius * m_scale, 0, 2 * M_PI);
    cairo_fill(m_pCairo);
}

void Canvas::DrawCircle(Dot center, double designRadius, double width, uint32_t nColor)
{
    SetColor(nColor);
    cairo_new_sub_path(m_pCairo);
    cairo_arc(m_pCairo, center.x, center.y, designRadius * m_scale, 0, 2 * M_PI);
    cairo_set_line_width(m_pCairo, width * m_scale);
    cairo_stroke(m_pCairo);
}

void Canvas::DrawDisc(Dot center, double designRadius, uint32_t nColor, uint32_t nEdge)
{
    FillCircle(center, designRadius, nEdge);
    FillCircle(center, designRadius - m_nHairline / m_scale, nColor);
}
