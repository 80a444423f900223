/*
 * Loads the plug-in and the tools library from the folder of the running program and hands out
 * outputs and settings from them. The order counts: the record with the folder is in shared memory
 * before the plug-in is loaded, Attach has succeeded before an output is requested, and Detach
 * runs while the record still exists, as members are destroyed after the destructor's body.
 * Outputs and settings keys pass to the caller as unique_ptr.
 */
#include "host/Installation.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxRegistryKey.h"
#include "interfaces/IKxTools.h"
#include "interfaces/KxProcessRecord.h"

#include <cwchar>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <locale>
#include <pthread.h>
#include <stdexcept>
#include <sys/mman.h>
#include <unistd.h>

namespace
{

void* OpenLibrary(const std::filesystem::path& path)
{
    // RTLD_NOW resolves the functions at once, so a missing one is reported here and not in the
    // middle of playback.
    if (void* hLibrary = dlopen(path.c_str(), RTLD_NOW))
        return hLibrary;
    throw std::runtime_error(std::string("Cannot load a library: ") + dlerror());
}

// The callers take the type from the plug-in's header with decltype, but the address from the
// loaded library, so both must agree.
template <class Function>
Function* GetFunction(void* hLibrary, const char* pName)
{
    if (void* pFunction = dlsym(hLibrary, pName))
        return reinterpret_cast<Function*>(pFunction);
    throw std::runtime_error(std::string("A library lacks a function: ") + dlerror());
}

std::filesystem::path GetFolder()
{
    // The link leads to the program itself, whatever the working directory is and however it was
    // started.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// Bytes that are no UTF-8 become U+DC80 to U+DCFF, from which the libraries make the same bytes again.
std::wstring Widen(const std::string& path)
{
    const auto& converter = std::use_facet<std::codecvt<char32_t, char8_t, std::mbstate_t>>(std::locale::classic());
    const char8_t* pNext = reinterpret_cast<const char8_t*>(path.data());
    const char8_t* const pEnd = pNext + path.size();
    std::wstring text;
    while (pNext < pEnd)
    {
        std::mbstate_t state{};
        char32_t ch = 0;
        char32_t* pAfter = nullptr;
        // Converts one character with a fresh state. If none comes out, the byte at pNext is taken
        // by itself: 0xE9 becomes U+DCE9, and the loop goes on behind it.
        converter.in(state, pNext, pEnd, pNext, &ch, &ch + 1, pAfter);
        text += pAfter > &ch ? wchar_t(ch) : wchar_t(0xDC00 + *pNext++);
    }
    return text;
}

}   // namespace

ProcessRecord::ProcessRecord(const std::wstring& folder) : m_name(KxProcessRecord::GetSegmentName(getpid()))
{
    // O_TRUNC empties a segment that an earlier process with the same number left behind;
    // ftruncate then gives it its size, filled with zeros.
    const int nFile = shm_open(m_name.c_str(), O_RDWR | O_CREAT | O_TRUNC, 0600);
    void* pMemory = MAP_FAILED;
    if (nFile >= 0 && ftruncate(nFile, sizeof(KxProcessRecord)) == 0)
        pMemory = mmap(nullptr, sizeof(KxProcessRecord), PROT_READ | PROT_WRITE, MAP_SHARED, nFile, 0);
    // The mapping outlives the descriptor.
    if (nFile >= 0)
        close(nFile);
    if (pMemory == MAP_FAILED)
        throw std::runtime_error("Cannot create the record of this process in shared memory.");

    m_pRecord = static_cast<KxProcessRecord*>(pMemory);
    // One character less than PATH_CHARS is copied, so that the last one stays zero and ends even
    // a path that was cut.
    for (wchar_t* pPath : {m_pRecord->m_szInstallPath, m_pRecord->m_szDataPath, m_pRecord->m_szLibraryFolder})
        wcsncpy(pPath, folder.c_str(), KxProcessRecord::PATH_CHARS - 1);
    m_pRecord->m_nMainThreadId = pthread_self();
    m_pRecord->m_nHostNumber = -1;
    m_pRecord->m_nLoadCount = 99;
    m_pRecord->m_nVersion = 1;
}

ProcessRecord::~ProcessRecord()
{
    // Unmapping releases the memory of this process; the name would stay in the system without the
    // unlink.
    munmap(m_pRecord, sizeof *m_pRecord);
    shm_unlink(m_name.c_str());
}

Installation::Installation() : m_record(Widen(GetFolder() / "")), m_hPlugin(OpenLibrary(GetFolder() / "libKxOutput.so"))
{
    if (!GetFunction<decltype(Attach)>(m_hPlugin, "Attach")(nullptr))
        throw std::runtime_error("The plug-in did not start.");
    void* hTools = OpenLibrary(GetFolder() / "libKxTools.so");
    m_pTools = GetFunction<IKxTools*(int)>(hTools, "GetKxToolsDLL")(IKxTools::VERSION);
}

Installation::~Installation()
{
    GetFunction<decltype(Detach)>(m_hPlugin, "Detach")();
}

std::unique_ptr<IKxAudioOutput> Installation::CreateOutput(int nId) const
{
    IKxAudioOutput* pOutput = nullptr;
    GetFunction<decltype(GetOutputPlugin)>(m_hPlugin, "GetOutputPlugin")(nId, &pOutput);
    if (!pOutput)
        throw std::runtime_error("The plug-in did not create its output.");
    return std::unique_ptr<IKxAudioOutput>(pOutput);
}

std::unique_ptr<IKxRegistryKey> Installation::OpenSettings(int nZone) const
{
    const std::wstring path = L"Zones\\" + std::to_wstring(nZone) + L"\\ALSA";
    IKxRegistryKey* pKey = m_pTools ? m_pTools->CreateRegistryKey(path.c_str(), false, 0) : nullptr;
    if (!pKey)
        throw std::runtime_error("The settings cannot be opened.");
    return std::unique_ptr<IKxRegistryKey>(pKey);
}

std::string Installation::GetDevice(int nZone) const
{
    const KxLibraryText text = OpenSettings(nZone)->GetString(L"Output Descriptor", L"", 0, L"", 0);
    // Copied first, because the text goes back to the tools library with Free.
    const std::wstring name = text.m_pText ? text.m_pText : L"";
    m_pTools->Free(text.m_pText);
    // ALSA's names are 8-bit texts, which the settings hold with one character for each byte.
    return name.empty() ? "default" : std::string(name.begin(), name.end());
}

bool Installation::HasDisplay() const
{
    IKxDisplayService* pDisplay = m_pTools->GetDisplayService(true);
    return pDisplay && pDisplay->GetDisplay(0);
}
