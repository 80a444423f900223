#pragma once

#include <cstddef>

class KxFontDescriptor;

// What a KxFontDescriptor of the core library holds, for libraries that do not know the class.
struct KxFontData
{
    const void* m_pOperations;
    double m_nVersion;
    int m_nWeight;   // 400 normal, 700 bold
    bool m_bItalic;
    bool m_bStrikeout;
    const wchar_t* m_pTypeName;   // the family, a KxString
    int m_nIntraLineTrim;
    int m_nFlags;
    double m_nHeight;   // pixels at scale 1, below zero points
};
static_assert(offsetof(KxFontData, m_nWeight) == 16 && offsetof(KxFontData, m_pTypeName) == 24);
static_assert(offsetof(KxFontData, m_nHeight) == 40 && sizeof(KxFontData) == 48);

inline KxFontData* GetKxFontData(KxFontDescriptor* pDescriptor)
{
    return reinterpret_cast<KxFontData*>(pDescriptor);
}

inline const KxFontData* GetKxFontData(const KxFontDescriptor* pDescriptor)
{
    return reinterpret_cast<const KxFontData*>(pDescriptor);
}
