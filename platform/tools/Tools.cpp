#include "platform/tools/Tools.h"

#include "platform/text/Utf8.h"
#include "platform/tools/Gzip.h"
#include "platform/tools/RegistryKey.h"
#include "platform/tools/SettingsFile.h"
#include "platform/tools/SettingsStore.h"
#include "platform/tools/SpellChecker.h"

#include <algorithm>
#include <cstdlib>

Tools& Tools::Get()
{
    static Tools& tools = *[]
    {
        auto* created = new Tools;
        created->Reset();
        return created;
    }();
    return tools;
}

void Tools::Reset()
{
    m_displayService.Reset();   // first: windows use the others until they are gone
    GetSettingsStore().Close();
    m_logManager.Reset();
    m_mainThreadMessages.Reset();
    m_fileTypes.Reset();
    m_language.Reset();
    m_windows.m_nCount = 0;
}

IKxRegistryKey* Tools::CreateRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t)
{
    if (bCreate && !GetSettingsStore().CreateKey(CleanKeyPath(pPath)))
        return nullptr;
    return new RegistryKey(pPath);
}

IKxGzipService* Tools::CreateGzipDecoder()
{
    return new GzipService;
}

ISpellChecker* Tools::CreateSpellChecker()
{
    return new SpellChecker;
}

bool Tools::ExchangeSettingsFolder(bool bExport, const wchar_t* pFolder)
{
    const std::filesystem::path file = std::filesystem::path(pFolder ? ToUTF8(pFolder) : "") / "Settings.ini";
    return bExport ? ExportSettings(file, {}, nullptr) : ImportSettings(file, {});
}

bool Tools::ExchangeSettingsFile(bool bExport, const wchar_t* pFile, const wchar_t* pKeyPath,
                                 const wchar_t* const* ppSubKeys, int nSubKeys, bool)
{
    const std::filesystem::path file = pFile ? ToUTF8(pFile) : "";
    const std::string path = CleanKeyPath(pKeyPath);
    if (!bExport)
        return ImportSettings(file, path);
    std::vector<std::string> subKeys;
    for (int i = 0; ppSubKeys && i < nSubKeys; i++)
        subKeys.push_back(CleanKeyPath(ppSubKeys[i]));
    return ExportSettings(file, path, ppSubKeys ? &subKeys : nullptr);
}

void* Tools::Alloc(size_t nSize)
{
    return std::malloc(nSize);
}

void Tools::Free(void* pBlock)
{
    std::free(pBlock);
}

void Tools::AddWindow(unsigned long nWindow)
{
    if (m_windows.m_nCount == m_windows.m_nCapacity)
    {
        const int capacity = std::max(16, m_windows.m_nCapacity * 2);
        void* grown = std::realloc(m_windows.m_pWindows, size_t(capacity) * sizeof(nWindow));
        if (!grown)
            return;
        m_windows.m_pWindows = static_cast<unsigned long*>(grown);
        m_windows.m_nCapacity = capacity;
    }
    m_windows.m_pWindows[m_windows.m_nCount++] = nWindow;
}
