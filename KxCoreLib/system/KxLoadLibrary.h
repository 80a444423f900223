#pragma once

// One shared library opened at run time. It is told when it comes and goes through its own exports "Attach" and
// "Detach", where it has them; its image stays in the process, so a later load finds its static data as it was.
// Loading and unloading one object is its owner's to serialise; look-ups may come from any thread.
class KxLoadLibrary
{
public:
    constexpr KxLoadLibrary() = default;
    explicit KxLoadLibrary(const wchar_t* pFileName) { Load(pFileName); }
    ~KxLoadLibrary() { Unload(); }
    KxLoadLibrary(const KxLoadLibrary&) = delete;
    KxLoadLibrary& operator=(const KxLoadLibrary&) = delete;

    // Replaces what is loaded. A failure is reported on standard output, for a negative mode also in the log.
    bool Load(const wchar_t* pFileName, int nMode = 0);
    void Unload();
    bool IsLoaded() const { return m_pHandle != nullptr; }

    void* GetProcAddress(const wchar_t* pName) const;
    void* GetProcAddressA(const char* pName) const;

private:
    void CallAttach() const;

    void* m_pHandle = nullptr;
};
