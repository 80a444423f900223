#pragma once

#include "KxCoreLib/system/KxLoadLibrary.h"
#include "KxCoreLib/text/KxString.h"

#include <atomic>

class IKxImageApp;
class IKxPlayer;
class IKxTelevision;
class IKxTools;

// Owns the seven sibling libraries: finds them in the library folder of the process record, opens each on first need
// and closes all in a fixed order. Any thread may call it; loads and unloads run one at a time.
class KxLibraryLoader
{
public:
    enum Library
    {
        TOOLS,
        IMAGE,
        READER,
        DISC,
        PLAYER,
        WM_FACTORY,
        TELEVISION
    };

    constexpr KxLibraryLoader() = default;
    ~KxLibraryLoader();

    static KxLibraryLoader& GetInstance();
    static void Lock();
    static void Unlock();

    static KxString GetLibraryFileName(int nLibrary);
    static bool IsSiblingLibraryName(const KxString& text);

    // Opens a library into one of this loader's members and runs its start-up. An open one stays as it is.
    bool Load(const KxString& name, KxLoadLibrary* pLibrary);
    bool LoadTools(const KxString& folder) { return LoadFrom(folder, TOOLS, m_tools); }
    bool LoadImage(const KxString& folder) { return LoadFrom(folder, IMAGE, m_image); }
    bool LoadReader(const KxString& folder) { return LoadFrom(folder, READER, m_reader); }
    bool LoadDisc(const KxString& folder) { return LoadFrom(folder, DISC, m_disc); }
    bool LoadPlayer(const KxString& folder) { return LoadFrom(folder, PLAYER, m_player); }
    bool LoadWMFactory(const KxString& folder) { return LoadFrom(folder, WM_FACTORY, m_wmFactory); }
    bool LoadTelevision(const KxString& folder) { return LoadFrom(folder, TELEVISION, m_television); }
    bool LoadCoreLibraries(const KxString& folder);

    void UnloadTools();
    void UnloadImage();
    void UnloadReader();
    void UnloadDisc();
    void UnloadPlayer();
    void UnloadWMFactory();
    void UnloadTelevision();
    void UnloadAll(bool bNotify);

    // Null while the library is not loaded.
    IKxTools* GetTools() const { return m_pTools.load(std::memory_order_acquire); }
    IKxImageApp* GetImageApp() const { return m_pImageApp.load(std::memory_order_acquire); }
    IKxPlayer* GetPlayer() const { return m_pPlayer.load(std::memory_order_acquire); }
    IKxTelevision* GetTelevision() const { return m_pTelevision.load(std::memory_order_acquire); }
    const KxLoadLibrary& GetReaderLibrary() const { return m_reader; }
    const KxLoadLibrary& GetDiscLibrary() const { return m_disc; }
    const KxLoadLibrary& GetWMFactoryLibrary() const { return m_wmFactory; }

private:
    bool LoadFrom(const KxString& folder, Library nLibrary, KxLoadLibrary& library);
    static KxString GetPathToOpen(const KxString& name);
    void Start(KxLoadLibrary& library);

    // Written under the lock, the interfaces read without it. An interface stands only while its library is open.
    KxLoadLibrary m_reader;
    KxLoadLibrary m_image;
    std::atomic<IKxImageApp*> m_pImageApp{nullptr};
    KxLoadLibrary m_tools;
    std::atomic<IKxTools*> m_pTools{nullptr};
    KxLoadLibrary m_player;
    std::atomic<IKxPlayer*> m_pPlayer{nullptr};
    KxLoadLibrary m_disc;
    KxLoadLibrary m_wmFactory;
    KxLoadLibrary m_television;
    std::atomic<IKxTelevision*> m_pTelevision{nullptr};
};
