#pragma once

#include "KxCoreLib/text/KxString.h"

class KxPropertyMap;
class KxXMLDocument;

// Gives a record of settings its text and XML forms. The record says in one operation which fields it has; texts of
// another version are refused.
class KxSerializeHelper
{
public:
    virtual ~KxSerializeHelper() = default;
    // Stores every field into the map, or with bLoad reads those that the map has.
    virtual void Serialize(bool bLoad, KxPropertyMap& map) = 0;

    KxString GetXMLPH();
    bool SetXMLPH(const KxString& text);   // a refused text changes nothing
    void SaveToXML(KxXMLDocument& document);
    void LoadFromXML(KxXMLDocument& document);
    void SaveToPropertyMap(KxPropertyMap& map) { Serialize(false, map); }
    void LoadFromPropertyMap(KxPropertyMap& map) { Serialize(true, map); }

protected:
    explicit KxSerializeHelper(double dVersion) : m_dVersion(dVersion) {}
    KxSerializeHelper(const KxSerializeHelper&) = default;
    KxSerializeHelper& operator=(const KxSerializeHelper&) = default;

private:
    double m_dVersion;
};
