#pragma once

#include "interfaces/IKxFontManager.h"

#include <compare>
#include <pango/pango.h>
#include <string>

struct KxFontData;

// What makes a font. Heights are pixels at scale 1, below zero points.
struct FontProperties
{
    std::wstring m_family = L"sans-serif";
    double m_fHeight = 13;
    int m_nWeight = 400;
    bool m_bItalic = false;
    bool m_bStrikeout = false;
    int m_nIntraLineTrim = 0;   // these two are only handed back
    int m_nFlags = 0;

    static FontProperties Read(const KxFontData& data);
    void Write(KxFontData& data) const;
    auto operator<=>(const FontProperties&) const = default;   // NOLINT(modernize-use-nullptr): there is none
};

// A font at the desktop's scale. The manager keeps one for all who ask for the same, and never drops it: texts are
// remembered by the address of their font, and a program uses a few dozen at most.
class Font final : public IKxFont
{
public:
    Font(const FontProperties& properties, PangoContext* pContext, double fScale);
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    void Release() override {}
    int GetLineHeight() override { return GetLineHeight(m_fSize); }
    int GetAverageWidth() override { return m_nAverageWidth; }
    bool GetDescriptor(KxFontDescriptor* pDescriptor) override;

    const FontProperties& GetProperties() const { return m_properties; }
    const PangoFontDescription* GetDescription() const { return m_pDescription; }
    double GetSize() const { return m_fSize; }   // in pixels

    // Lines have 20 pixels for 13 of the font, whatever the family: rows and buttons get their heights from it.
    static int GetLineHeight(double fSize);
    // From the top of a line to the foot of its letters, which stand in the middle of the line.
    int GetBaseline(double fSize) const;

private:
    FontProperties m_properties;
    double m_fSize;
    PangoFontDescription* m_pDescription;
    double m_fAscent;    // in parts of the size
    double m_fDescent;   // the same
    int m_nAverageWidth;
};
