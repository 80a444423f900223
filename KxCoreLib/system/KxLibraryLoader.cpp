/*
 * Opens and closes the sibling libraries under one recursive lock. A load turns the name into a
 * path, opens the file and lets Start run the entry that belongs to the member it was loaded into.
 * Four libraries hand out an interface, which is published through an atomic pointer for readers
 * without the lock; the others are only told through plain exports. Closing goes the other way:
 * the interface is withdrawn and shut down before its library is unloaded.
 */
#include "KxCoreLib/system/KxLibraryLoader.h"

#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxCriticalSection.h"
#include "interfaces/IKxImageApp.h"
#include "interfaces/IKxPlayer.h"
#include "interfaces/IKxTelevision.h"
#include "interfaces/IKxTools.h"

namespace
{
// Indexed by the enum Library, so both must keep the same order.
constexpr const wchar_t* FILE_NAMES[] = {L"libKxTools.so",  L"libKxImage.so",     L"libKxReader.so",    L"libKxDisc.so",
                                         L"libKxPlayer.so", L"libKxWMFactory.so", L"libKxTelevision.so"};

// Never destroyed: the loader still unloads libraries after the other locks are gone.
KxCriticalSection& GetLoaderLock()
{
    static KxCriticalSection* pLock = new KxCriticalSection;
    return *pLock;
}

void* GetInstanceHandle()
{
    KxApp* pApp = KxApp::GetApp();
    return pApp ? pApp->GetInstanceHandle() : nullptr;
}

// A missing export, or a library that is not open, gives RESULT() instead of a call. The
// function's type is made from the arguments passed, so these must match the export's real
// parameters exactly; the compiler cannot check it.
template <class RESULT = void, class... ARGS>
RESULT CallExport(const KxLoadLibrary& library, const char* pName, ARGS... args)
{
    auto* pFunction = reinterpret_cast<RESULT (*)(ARGS...)>(library.GetProcAddressA(pName));
    return pFunction ? pFunction(args...) : RESULT();
}

// Keeps the interface that a library's entry handed out. Other threads see it once it is set up. Without one the
// library closes again.
template <class INTERFACE, class... ARGS>
void KeepInterface(KxLoadLibrary& library, std::atomic<INTERFACE*>& pKept, INTERFACE* pInterface, ARGS... args)
{
    if (!pInterface)
        return library.Unload();
    // Set up before it is published: a reader that sees the pointer also sees the finished set-up.
    pInterface->Initialize(args...);
    pKept.store(pInterface, std::memory_order_release);
}

template <class INTERFACE, class... ARGS>
void Close(KxLoadLibrary& library, std::atomic<INTERFACE*>& pKept, ARGS... args)
{
    KxCriticalSectionLock lock(&GetLoaderLock());
    // Taken out first, so that new callers get null while it shuts down, and a second close does
    // not shut it down again.
    if (INTERFACE* pInterface = pKept.exchange(nullptr))
        pInterface->Uninitialize(args...);
    library.Unload();
}

void Close(KxLoadLibrary& library, const char* pUninitialize)
{
    KxCriticalSectionLock lock(&GetLoaderLock());
    // On a library that is not open the look-up finds nothing, so closing twice does no harm.
    if (pUninitialize)
        CallExport(library, pUninitialize, false);
    library.Unload();
}
}   // namespace

KxLibraryLoader::~KxLibraryLoader()
{
    UnloadAll(false);
}

void KxLibraryLoader::Lock()
{
    GetLoaderLock().Lock();
}

void KxLibraryLoader::Unlock()
{
    GetLoaderLock().Unlock();
}

KxString KxLibraryLoader::GetLibraryFileName(int nLibrary)
{
    return nLibrary >= TOOLS && nLibrary <= TELEVISION ? FILE_NAMES[nLibrary] : L"";
}

bool KxLibraryLoader::IsSiblingLibraryName(const KxString& text)
{
    // Looks for the name anywhere in the text and in either case, so a full path matches too.
    for (const wchar_t* pName : FILE_NAMES)
        if (text.FindNoCase(pName) >= 0)
            return true;
    return false;
}

// A name with a drive or of a share is complete; every other one lies in the library folder.
KxString KxLibraryLoader::GetPathToOpen(const KxString& name)
{
    const wchar_t* pName = name;
    // Each test runs only if the one before held, so a short name is not read past its end. "C:\x"
    // and "\\server\x" are complete, "libKxDisc.so" is not.
    const bool bDrive = pName[0] && pName[1] == L':' && pName[2] == L'\\';
    const bool bShare = pName[0] == L'\\' && pName[1] == L'\\';
    if (bDrive || bShare)
        return name;
    KxString path = CProcessInfo::GetInstance()->GetLibraryFolder();
    // Where nothing is installed, as in a build tree, the libraries lie beside this one.
    if (!path.IsEmpty() && !KxFileSystem::IsDirectory(path))
        path = KxFilename::GetPathOf(KxFileSystem::GetModuleFilename());
    path += name;
    return path;
}

bool KxLibraryLoader::LoadFrom(const KxString& folder, Library nLibrary, KxLoadLibrary& library)
{
    // Load takes the same lock again, which works because it is recursive.
    KxCriticalSectionLock lock(&GetLoaderLock());
    if (library.IsLoaded())
        return true;
    KxString path = folder;
    path.EnsureTrailingChar(L'/');
    path += FILE_NAMES[nLibrary];
    return Load(path, &library);
}

bool KxLibraryLoader::Load(const KxString& name, KxLoadLibrary* pLibrary)
{
    KxCriticalSectionLock lock(&GetLoaderLock());
    if (!pLibrary)
        return false;
    if (pLibrary->IsLoaded())
        return true;
    try
    {
        // Start runs inside the try as well: if an entry or an Initialize throws, the library is
        // closed again.
        if (pLibrary->Load(GetPathToOpen(name)))
            Start(*pLibrary);
    }
    catch (...)
    {
        pLibrary->Unload();
    }
    // Asked anew, because Start closes a library that hands out no interface although the file
    // itself opened.
    return pLibrary->IsLoaded();
}

void KxLibraryLoader::Start(KxLoadLibrary& library)
{
    // The member's address, not the file name, tells which entry to call. A file loaded into the
    // wrong member is asked for the wrong export, and closes again if it lacks it.
    if (&library == &m_tools)
        KeepInterface(library, m_pTools, CallExport<IKxTools*>(library, "GetKxToolsDLL", IKxTools::VERSION), false,
                      GetInstanceHandle());
    else if (&library == &m_image)
        KeepInterface(library, m_pImageApp, CallExport<IKxImageApp*>(library, "GetKxImageAppDLL"), false);
    else if (&library == &m_player)
        KeepInterface(library, m_pPlayer, CallExport<IKxPlayer*>(library, "GetKxPlayerDLL"), false);
    else if (&library == &m_television)
        KeepInterface(library, m_pTelevision, CallExport<IKxTelevision*>(library, "GetKxTelevisionDLL"), false);
    else
    {
        // Reader, disc and WM factory all come here; a start-up export that a library does not
        // have is skipped.
        CallExport(library, "KxReaderInitialize", false);
        CallExport(library, "KxDiscInitialize", false);
    }
}

bool KxLibraryLoader::LoadCoreLibraries(const KxString& folder)
{
    // Stops at the first failure, and those already opened stay open.
    return LoadImage(folder) && LoadReader(folder) && LoadTools(folder);
}

void KxLibraryLoader::UnloadTools()
{
    Close(m_tools, m_pTools, false, GetInstanceHandle());
}

void KxLibraryLoader::UnloadImage()
{
    Close(m_image, m_pImageApp, false);
}

void KxLibraryLoader::UnloadReader()
{
    Close(m_reader, "KxReaderUninitialize");
}

void KxLibraryLoader::UnloadDisc()
{
    Close(m_disc, "KxDiscUninitialize");
}

void KxLibraryLoader::UnloadPlayer()
{
    Close(m_player, m_pPlayer, false);
}

void KxLibraryLoader::UnloadWMFactory()
{
    Close(m_wmFactory, nullptr);
}

void KxLibraryLoader::UnloadTelevision()
{
    Close(m_television, m_pTelevision, false);
}

void KxLibraryLoader::UnloadAll(bool bNotify)
{
    // The tools library hears of it before the first library closes, while all interfaces still
    // stand. The destructor passes false and leaves this out.
    IKxTools* pTools = GetTools();
    if (bNotify && pTools)
        pTools->OnUnloadAll(GetInstanceHandle());
    UnloadDisc();
    UnloadPlayer();
    UnloadTelevision();
    UnloadWMFactory();
    UnloadImage();
    UnloadReader();
    // Last: the others use its services while they shut down.
    UnloadTools();
}
