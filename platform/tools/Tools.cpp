/*
 * Builds the one tools object, resets it and carries out the calls that do more than return a
 * member. Get resets the object once before anyone sees it. Registry keys are created in the
 * shared settings store, which Reset closes and the next use opens again.
 */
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
    // A reference to a heap object, so no destructor runs at exit. Other threads wait at the
    // static until the first one has finished Reset.
    static Tools& tools = *[]
    {
        auto* pCreated = new Tools;
        pCreated->Reset();
        return pCreated;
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
    // The block and its capacity stay for the next windows.
    m_windows.m_nCount = 0;
}

IKxRegistryKey* Tools::CreateRegistryKey(const wchar_t* pPath, bool bCreate, uint32_t)
{
    // Without bCreate, nothing here checks that the key exists.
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
    const std::filesystem::path file = std::filesystem::path(pFolder ? ToPath(pFolder) : "") / "Settings.ini";
    return bExport ? ExportSettings(file, {}, nullptr) : ImportSettings(file, {});
}

bool Tools::ExchangeSettingsFile(bool bExport, const wchar_t* pFile, const wchar_t* pKeyPath,
                                 const wchar_t* const* ppSubKeys, int nSubKeys, bool)
{
    const std::filesystem::path file = pFile ? ToPath(pFile) : "";
    const std::string path = CleanKeyPath(pKeyPath);
    if (!bExport)
        return ImportSettings(file, path);
    std::vector<std::string> subKeys;
    for (int n = 0; ppSubKeys && n < nSubKeys; n++)
        subKeys.push_back(CleanKeyPath(ppSubKeys[n]));
    // Null and an empty list are told apart: a null ppSubKeys passes no list, while nSubKeys 0
    // with a list passes an empty one.
    return ExportSettings(file, path, ppSubKeys ? &subKeys : nullptr);
}

void* Tools::Alloc(size_t nSize)
{
    // Has to stay malloc, because CreateSharedText uses it too and its blocks come back through
    // Free.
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
        // Grows in steps such as 16, 32, 64.
        const int nCapacity = std::max(16, m_windows.m_nCapacity * 2);
        void* pGrown = std::realloc(m_windows.m_pWindows, size_t(nCapacity) * sizeof(nWindow));
        // A failed realloc leaves the old block valid, so the list stays as it was and the new
        // window is not entered.
        if (!pGrown)
            return;
        m_windows.m_pWindows = static_cast<unsigned long*>(pGrown);
        m_windows.m_nCapacity = nCapacity;
    }
    m_windows.m_pWindows[m_windows.m_nCount++] = nWindow;
}
