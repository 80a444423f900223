#pragma once

#include <cairo.h>
#include <cstdint>
#include <initializer_list>

// What the parts of the skin are drawn with: a rectangle of device pixels, its top left corner at 0, 0. Colours are
// 0xRRGGBB and opaque unless said otherwise.
class Canvas
{
public:
    struct CDot
    {
        double x;
        double y;
    };

    Canvas(cairo_t* pCairo, int nWidth, int nHeight, double fScale);

    int GetWidth() const { return m_nWidth; }
    int GetHeight() const { return m_nHeight; }
    int GetHairline() const { return m_nHairline; }
    int Scale(double fDesignSize) const;   // in whole pixels
    CDot GetCenter() const { return {m_nWidth / 2.0, m_nHeight / 2.0}; }

    void Fill(uint32_t nColor, double fOpacity = 1);
    void FillRect(int x, int y, int nWidth, int nHeight, uint32_t nColor);
    void FillRounded(double x, double y, double fWidth, double fHeight, double fRadius, uint32_t nColor);
    // A rounded surface with an edge of a hairline inside it.
    void DrawBox(int x, int y, int nWidth, int nHeight, double fDesignRadius, uint32_t nColor, uint32_t nEdge);

    // Only an edge, as thick as said, inside the rectangle.
    void DrawFrame(int x, int y, int nWidth, int nHeight, double fRadius, int nThickness, uint32_t nColor);

    // Glyphs: their points are design sizes, counted from the centre.
    void DrawGlyph(CDot center, std::initializer_list<CDot> points, double fWidth, uint32_t nColor);
    void FillGlyph(CDot center, std::initializer_list<CDot> points, uint32_t nColor);
    void FillCircle(CDot center, double fDesignRadius, uint32_t nColor);
    void DrawCircle(CDot center, double fDesignRadius, double fWidth, uint32_t nColor);   // fWidth: of the line
    void DrawDisc(CDot center, double fDesignRadius, uint32_t nColor, uint32_t nEdge);    // like DrawBox

private:
    void SetColor(uint32_t nColor, double fOpacity = 1);
    void AddRounded(double x, double y, double fWidth, double fHeight, double fRadius);
    void AddPoints(CDot center, std::initializer_list<CDot> points);

    cairo_t* m_pCairo;
    int m_nWidth;
    int m_nHeight;
    double m_fScale;
    int m_nHairline;
};
