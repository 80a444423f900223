/*
 * Finds the tools library by its file name among those already in the process, then asks its
 * exported function for the interface of the wanted version.
 */
#include "platform/LoadedTools.h"

#include "interfaces/IKxTools.h"

#include <dlfcn.h>
#include <link.h>
#include <string>
#include <string_view>

static int FindToolsLibrary(dl_phdr_info* pInfo, size_t, void* pPath)
{
    const std::string_view path = pInfo->dlpi_name;
    if (path.substr(path.rfind('/') + 1) != "libKxTools.so")
        return 0;
    *static_cast<std::string*>(pPath) = path;
    return 1;
}

IKxTools* GetLoadedTools()
{
    std::string path;
    dl_iterate_phdr(FindToolsLibrary, &path);
    // RTLD_NOLOAD only takes one more reference, which dlclose gives back below; pTools stays
    // usable only while someone else keeps the library loaded.
    void* pLibrary = path.empty() ? nullptr : dlopen(path.c_str(), RTLD_LAZY | RTLD_NOLOAD);
    if (!pLibrary)
        return nullptr;
    const auto getTools = reinterpret_cast<IKxTools* (*)(int)>(dlsym(pLibrary, "GetKxToolsDLL"));
    IKxTools* pTools = getTools ? getTools(IKxTools::VERSION) : nullptr;
    dlclose(pLibrary);
    return pTools;
}
