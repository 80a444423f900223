#pragma once

#include "KxCoreLib/UI/drawing/KxSerializeHelper.h"

#include <cstdint>

// A font by value: fills itself from the product's default font or the settings store, and makes fonts of the image
// library. Laid out as KxFontData, through which that library reads and fills it.
class KxFontDescriptor : public KxSerializeHelper
{
public:
    KxFontDescriptor() : KxSerializeHelper(1.0) {}

    void Serialize(bool bLoad, KxPropertyMap& map) override;

    void Reset() { *this = {}; }
    bool IsValid() const { return !m_typeName.IsEmpty() && m_dHeight != 0; }
    void LoadDefaults();

    void SaveToRegistry(const KxString& keyPath);
    // False when nothing is stored there; the font is then the default one, or with bNoDefaults none.
    bool LoadFromRegistry(bool bNoDefaults, const KxString& keyPath);

    void ScaleHeight(int nPercent) { m_dHeight *= nPercent / 100.0; }
    void ScaleWeight(int nPercent);
    uint64_t GetHashKey(bool bIgnoreHeight) const;   // of the font as this screen shows it
    static int UnscaleForDPI(int nValue);

    int m_nWeight = 400;
    bool m_bItalic = false;
    bool m_bStrikeout = false;
    KxString m_typeName;
    int m_nIntraLineTrim = 0;
    int m_nFlags = 0;
    double m_dHeight = 0;   // pixels at scale 1, below zero points
};
