/*
 * Draws simple shapes with cairo. Rectangles arrive in device pixels, while glyph points, line
 * widths and the radii called design radii are multiplied by the scale here. Each drawing sets its
 * colour, builds a path and fills or strokes it, which also empties the path for the next one.
 */
#include "platform/tools/skin/Canvas.h"

#include <algorithm>
#include <cmath>

// The hairline is the whole part of the scale, but at least one pixel: 1 at 1.75, 2 at 2.5.
Canvas::Canvas(cairo_t* pCairo, int nWidth, int nHeight, double fScale)
    : m_pCairo(pCairo), m_nWidth(nWidth), m_nHeight(nHeight), m_fScale(fScale), m_nHairline(std::max(1, int(fScale)))
{
}

int Canvas::Scale(double fDesignSize) const
{
    // Rounds to the nearest pixel: 15 at a scale of 1.25 is 18.75 and becomes 19.
    return int(std::lround(fDesignSize * m_fScale));
}

void Canvas::SetColor(uint32_t nColor, double fOpacity)
{
    cairo_set_source_rgba(m_pCairo, (nColor >> 16 & 0xFF) / 255.0, (nColor >> 8 & 0xFF) / 255.0,
                          (nColor & 0xFF) / 255.0, fOpacity);
}

void Canvas::Fill(uint32_t nColor, double fOpacity)
{
    SetColor(nColor, fOpacity);
    cairo_rectangle(m_pCairo, 0, 0, m_nWidth, m_nHeight);
    cairo_fill(m_pCairo);
}

void Canvas::FillRect(int x, int y, int nWidth, int nHeight, uint32_t nColor)
{
    SetColor(nColor);
    cairo_rectangle(m_pCairo, x, y, nWidth, nHeight);
    cairo_fill(m_pCairo);
}

void Canvas::AddRounded(double x, double y, double fWidth, double fHeight, double fRadius)
{
    // An empty rectangle adds no path. A box no wider than two hairlines therefore shows only its
    // edge colour.
    if (fWidth <= 0 || fHeight <= 0)
        return;
    // At most half the shorter side, so that the arcs do not overlap: 20 by 10 with a radius of 8
    // gets 5. A negative radius gives square corners.
    const double r = std::clamp(fRadius, 0.0, std::min(fWidth, fHeight) / 2);
    cairo_new_sub_path(m_pCairo);
    // Clockwise from the top right corner; cairo joins each arc to the one before with a straight
    // line.
    cairo_arc(m_pCairo, x + fWidth - r, y + r, r, -M_PI / 2, 0);
    cairo_arc(m_pCairo, x + fWidth - r, y + fHeight - r, r, 0, M_PI / 2);
    cairo_arc(m_pCairo, x + r, y + fHeight - r, r, M_PI / 2, M_PI);
    cairo_arc(m_pCairo, x + r, y + r, r, M_PI, M_PI * 3 / 2);
    cairo_close_path(m_pCairo);
}

void Canvas::FillRounded(double x, double y, double fWidth, double fHeight, double fRadius, uint32_t nColor)
{
    SetColor(nColor);
    AddRounded(x, y, fWidth, fHeight, fRadius);
    cairo_fill(m_pCairo);
}

void Canvas::DrawBox(int x, int y, int nWidth, int nHeight, double fDesignRadius, uint32_t nColor, uint32_t nEdge)
{
    const double fRadius = fDesignRadius * m_fScale;
    const int n = m_nHairline;
    FillRounded(x, y, nWidth, nHeight, fRadius, nEdge);
    // The inner radius is smaller by the hairline, which keeps the edge equally wide round the
    // corners.
    FillRounded(x + n, y + n, nWidth - 2 * n, nHeight - 2 * n, fRadius - n, nColor);
}

void Canvas::DrawFrame(int x, int y, int nWidth, int nHeight, double fRadius, int nThickness, uint32_t nColor)
{
    const int n = nThickness;
    SetColor(nColor);
    AddRounded(x, y, nWidth, nHeight, fRadius);
    AddRounded(x + n, y + n, nWidth - 2 * n, nHeight - 2 * n, fRadius - n);
    // Both outlines run the same way, so the winding rule would fill the middle too. The rule
    // stays with the cairo context and is set back for later shapes.
    cairo_set_fill_rule(m_pCairo, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_fill(m_pCairo);
    cairo_set_fill_rule(m_pCairo, CAIRO_FILL_RULE_WINDING);
}

void Canvas::AddPoints(CDot center, std::initializer_list<CDot> points)
{
    // On an empty path the first line only sets the starting point.
    for (const CDot& dot : points)
        cairo_line_to(m_pCairo, center.x + dot.x * m_fScale, center.y + dot.y * m_fScale);
}

void Canvas::DrawGlyph(CDot center, std::initializer_list<CDot> points, double fWidth, uint32_t nColor)
{
    SetColor(nColor);
    AddPoints(center, points);
    cairo_set_line_width(m_pCairo, fWidth * m_fScale);
    cairo_stroke(m_pCairo);
}

void Canvas::FillGlyph(CDot center, std::initializer_list<CDot> points, uint32_t nColor)
{
    SetColor(nColor);
    AddPoints(center, points);
    cairo_fill(m_pCairo);
}

void Canvas::FillCircle(CDot center, double fDesignRadius, uint32_t nColor)
{
    SetColor(nColor);
    cairo_new_sub_path(m_pCairo);
    cairo_arc(m_pCairo, center.x, center.y, fDesignRadius * m_fScale, 0, 2 * M_PI);
    cairo_fill(m_pCairo);
}

void Canvas::DrawCircle(CDot center, double fDesignRadius, double fWidth, uint32_t nColor)
{
    SetColor(nColor);
    cairo_new_sub_path(m_pCairo);
    cairo_arc(m_pCairo, center.x, center.y, fDesignRadius * m_fScale, 0, 2 * M_PI);
    cairo_set_line_width(m_pCairo, fWidth * m_fScale);
    cairo_stroke(m_pCairo);
}

void Canvas::DrawDisc(CDot center, double fDesignRadius, uint32_t nColor, uint32_t nEdge)
{
    FillCircle(center, fDesignRadius, nEdge);
    // FillCircle multiplies by the scale, so the hairline is divided by it first. At 2.5 a radius
    // of 8 gives 20 pixels outside and (8 - 0.8) * 2.5 = 18 inside.
    FillCircle(center, fDesignRadius - m_nHairline / m_fScale, nColor);
}
