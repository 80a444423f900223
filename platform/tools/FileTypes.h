#pragma once

#include "interfaces/IKxFileTypeService.h"

#include <map>
#include <mutex>
#include <string>

// Answers from the MIME database that the desktop keeps in the XDG data folders.
class FileTypes final : public IKxFileTypeService
{
public:
    wchar_t* GetExtension(const wchar_t* pMimeType) override;
    wchar_t* GetMimeType(const wchar_t* pExtension, int nSecond, int nThird) override;

    // The next question reads the database again.
    void Reset();

private:
    struct CType
    {
        int m_nWeight;
        std::string m_name;
    };

    void Load();

    std::mutex m_lock;
    bool m_bLoaded = false;                         // m_lock
    std::map<std::string, CType> m_types;           // m_lock; by extension
    std::map<std::string, std::string> m_aliases;   // m_lock; from old names to current ones
};
