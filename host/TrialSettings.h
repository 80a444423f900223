#pragma once

#include <cstdio>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class IKxRegistryKey;
class Installation;

// Changes a zone's settings for an output that is about to open. The old ones come back unless the new ones are kept.
// Players that start meanwhile wait, three seconds at most: they would open what is only tried here.
class TrialSettings
{
public:
    TrialSettings(const Installation& installation, int nZone);
    ~TrialSettings() { Undo(); }
    TrialSettings(const TrialSettings&) = delete;
    TrialSettings& operator=(const TrialSettings&) = delete;

    // Both throw std::runtime_error with a text for the person.
    void SetDevice(const std::string& name);
    void SetInt(const wchar_t* pName, int nValue);   // none of them is negative
    void Keep() { m_undo.clear(); }
    void Undo();

private:
    const std::unique_ptr<FILE, int (*)(FILE*)> m_pTurn;   // comes first and goes last
    const std::unique_ptr<IKxRegistryKey> m_pKey;
    const std::string m_device;   // before
    std::vector<std::function<bool()>> m_undo;
};
