/*
 * Converts a record to text or XML and back through a temporary KxPropertyMap, which the derived
 * class fills or reads in Serialize.
 */
#include "KxCoreLib/UI/drawing/KxSerializeHelper.h"

#include "KxCoreLib/formats/KxPropertyMap.h"

static constexpr const wchar_t* ROOT = L"XMLPH";

KxString KxSerializeHelper::GetXMLPH()
{
    KxPropertyMap map;
    Serialize(false, map);
    return map.ToXMLText(ROOT, false, m_dVersion);
}

bool KxSerializeHelper::SetXMLPH(const KxString& text)
{
    KxPropertyMap map;
    if (text.IsEmpty() || !map.FromXMLText(text, ROOT, m_dVersion))
        return false;
    Serialize(true, map);
    return true;
}

void KxSerializeHelper::SaveToXML(KxXMLDocument& document)
{
    KxPropertyMap map;
    Serialize(false, map);
    map.SaveToXML(document);
}

// Unlike SetXMLPH, this hands no version to the map, so it does not itself ask for a matching one.
void KxSerializeHelper::LoadFromXML(KxXMLDocument& document)
{
    KxPropertyMap map;
    map.LoadFromXML(document);
    Serialize(true, map);
}
