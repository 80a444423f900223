/*
 * Loads the reader and tools libraries from the test program's folder on first use and keeps a
 * single handle to each for the whole run. Readers come from factories looked up by name, and
 * texts handed out by the library go back through the tools' Free.
 */
#include "tests/platform/reader/ReaderFixture.h"

#include "interfaces/IKxTools.h"

#include <algorithm>
#include <dlfcn.h>
#include <filesystem>
#include <gtest/gtest.h>

namespace
{

std::filesystem::path GetProgramFolder()
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

void* OpenLibrary(const char* pName)
{
    void* library = dlopen((GetProgramFolder() / pName).c_str(), RTLD_LAZY | RTLD_NODELETE);
    if (!library)
        throw std::runtime_error(dlerror());
    return library;
}

void* OpenReaderLibrary()
{
    void* library = OpenLibrary("libKxReader.so");
    // Attach runs once, before the first lookup of an export, because the static in
    // FindReaderExport is initialized through here.
    reinterpret_cast<void (*)(int64_t)>(dlsym(library, "Attach"))(100);
    return library;
}

IKxTools* OpenTools()
{
    void* factory = dlsym(OpenLibrary("libKxTools.so"), "GetKxToolsDLL");
    return reinterpret_cast<IKxTools* (*)(int)>(factory)(IKxTools::VERSION);
}

}   // namespace

void* FindReaderExport(const char* pName)
{
    static void* const library = OpenReaderLibrary();
    return dlsym(library, pName);
}

std::unique_ptr<IKxReader> MakeGenericReader(const std::wstring& name)
{
    return MakeReader("CreateGenericReaderDLL", name.c_str());
}

std::string ReadAll(IKxReader& reader, int nPiece)
{
    std::string all, piece(size_t(nPiece), 0);
    // A read shorter than the piece ends the loop; an error adds nothing.
    for (int bytes = nPiece; bytes == nPiece; all.append(piece, 0, size_t(std::max(bytes, 0))))
        bytes = reader.Read(piece.data(), nPiece);
    return all;
}

std::wstring TakeText(wchar_t* pText)
{
    static IKxTools* const tools = OpenTools();
    const std::wstring text = pText ? pText : L"(null)";
    tools->Free(pText);
    return text;
}
