/*
 * Fills a font from the product's settings or from a registry key, stores it there as text, and
 * derives its hash and scaled values. Serialize is the one list of stored fields, and the text
 * that goes to and from the registry is built from it by the base class. Loading tries the current
 * format first, then the one before, which it converts and stores anew, and last the defaults.
 */
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"

#include "KxCoreLib/formats/KxPropertyMap.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxFontData.h"

#include <cmath>

// A member added on one side only stops the build here. Equal sizes do not prove equal order, so
// the order has to be kept by hand.
static_assert(sizeof(KxFontDescriptor) == sizeof(KxFontData));

static constexpr int FORMAT_VERSION = 6;

static double GetScale(int nMode)
{
    IKxDpiScaler* pScaler = KxTools::GetDpiScaler();
    return pScaler ? pScaler->GetScale(nMode) : 1;
}

void KxFontDescriptor::Serialize(bool bLoad, KxPropertyMap& map)
{
    map.ExchangeDouble(bLoad, L"Height", m_dHeight);
    map.ExchangeInt(bLoad, L"Weight", m_nWeight);
    map.ExchangeBool(bLoad, L"Italic", m_bItalic);
    map.ExchangeBool(bLoad, L"Strikeout", m_bStrikeout);
    map.ExchangeString(bLoad, L"TypeName", m_typeName);
    map.ExchangeInt(bLoad, L"IntraLineTrim", m_nIntraLineTrim);
    map.ExchangeInt(bLoad, L"Flags", m_nFlags);
}

void KxFontDescriptor::LoadDefaults()
{
    Reset();
    m_typeName = KxTools::GetProductSetting(L"/*/General/DefaultFontName", L"");
    // The setting is in points, which are kept below zero: 9 becomes -9.
    m_dHeight = -KxTools::GetProductSetting(L"/*/General/DefaultFontSize", L"9").ToInt();
    if (m_typeName.IsEmpty())
        m_typeName = L"sans-serif";
}

static KxString GetValueName(int nVersion)
{
    return FormatString(L"Font v%d", nVersion);
}

void KxFontDescriptor::SaveToRegistry(const KxString& keyPath)
{
    KxRegistryKey key(keyPath, true);
    key.SetString(GetValueName(FORMAT_VERSION), GetXMLPH());
    // LoadFromRegistry does not read these values. The one of the version before is left in place.
    for (const wchar_t* pOldName : {L"Font", L"Font Version", L"Font Height"})
        key.DeleteValue(pOldName);
}

bool KxFontDescriptor::LoadFromRegistry(bool bNoDefaults, const KxString& keyPath)
{
    Reset();
    KxRegistryKey key(keyPath, false);
    const KxString text = key.GetString(GetValueName(FORMAT_VERSION), L"");
    if (!text.IsEmpty())
        return SetXMLPH(text);
    // The version before kept heights in device pixels.
    if (SetXMLPH(key.GetString(GetValueName(FORMAT_VERSION - 1), L"")))
    {
        // At a scale of 1.5 a stored height of 18 becomes 12. Saving at once makes the next load
        // find the current format, so the division is not applied twice.
        m_dHeight /= GetScale(16);
        SaveToRegistry(keyPath);
        return true;
    }
    if (!bNoDefaults)
        LoadDefaults();
    return false;
}

void KxFontDescriptor::ScaleWeight(int nPercent)
{
    // 150 percent of 400 gives 600; the result is rounded to the nearest whole number.
    m_nWeight = int(std::lround(nPercent * m_nWeight / 100.0));
}

int KxFontDescriptor::UnscaleForDPI(int nValue)
{
    return int(std::lround(nValue / GetScale(1)));
}

uint64_t KxFontDescriptor::GetHashKey(bool bIgnoreHeight) const
{
    uint64_t nHash = 0;
    // The shifts multiply the hash by 65599 (64 + 65536 - 1) before the value is added: 1 followed
    // by 2 gives 65601. Overflow wraps, as the type is unsigned.
    const auto Add = [&](uint64_t nValue) { nHash = nValue + (nHash << 6) + (nHash << 16) - nHash; };
    const auto AddInt = [&](int nValue)
    {
        // Lowest byte first: 400 goes in as 144, 1, 0, 0.
        for (int nShift = 0; nShift < 32; nShift += 8)
            Add(uint32_t(nValue) >> nShift & 0xFF);
    };
    // Heights that round to the same device pixel share a key: at scale 1, 12.2 and 12.4 both
    // count as 12. The key therefore depends on the screen's scale.
    if (!bIgnoreHeight)
        AddInt(int(std::lround(m_dHeight * GetScale(1))));
    AddInt(m_nWeight);
    Add(m_bStrikeout);
    Add(m_bItalic);
    // Lower case makes names that differ only in case hash alike.
    for (const wchar_t* p = m_typeName; *p; p++)
        Add(uint64_t(KxStringGlobals::ToLower(*p)));
    AddInt(m_nIntraLineTrim);
    AddInt(m_nFlags);
    return nHash;
}
