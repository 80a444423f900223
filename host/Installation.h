#pragma once

#include "interfaces/IKxAudioOutput.h"
#include "interfaces/KxOutputPlugin.h"

#include <memory>
#include <string>

class IKxRegistryKey;
class IKxTools;
struct KxProcessRecord;

// The record in shared memory where every library of this process reads where the others lie.
class ProcessRecord
{
public:
    // Throws std::runtime_error with a text for the person.
    explicit ProcessRecord(const std::wstring& folder);
    ~ProcessRecord();
    ProcessRecord(const ProcessRecord&) = delete;
    ProcessRecord& operator=(const ProcessRecord&) = delete;

private:
    std::string m_name;
    KxProcessRecord* m_pRecord;
};

// The plug-in and the tools library beside kxplay, brought up as a media player brings them up. One a process.
class Installation
{
public:
    // Throws std::runtime_error with a text for the person.
    Installation();
    // Every output must be gone before.
    ~Installation();
    Installation(const Installation&) = delete;
    Installation& operator=(const Installation&) = delete;

    std::unique_ptr<IKxAudioOutput> CreateOutput(int nId) const;
    // The settings that the ALSA output reads for a zone.
    std::unique_ptr<IKxRegistryKey> OpenSettings(int nZone) const;
    std::string GetDevice(int nZone) const;
    bool HasDisplay() const;   // where a dialog can be shown

private:
    ProcessRecord m_record;
    void* m_hPlugin;
    IKxTools* m_pTools;
};
