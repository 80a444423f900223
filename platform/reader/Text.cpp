#include "platform/reader/Text.h"

#include "interfaces/IKxTools.h"
#include "platform/text/FoldCase.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <link.h>

namespace
{

int FindToolsLibrary(dl_phdr_info* pInfo, size_t, void* pPath)
{
    const std::string_view path = pInfo->dlpi_name;
    if (path.substr(path.rfind('/') + 1) != "libKxTools.so")
        return 0;
    *static_cast<std::string*>(pPath) = path;
    return 1;
}

// The tools library that the process has loaded already, wherever it came from. It is never loaded from here: a second
// copy would have an allocator of its own.
IKxTools* GetLoadedTools()
{
    std::string path;
    dl_iterate_phdr(FindToolsLibrary, &path);
    void* library = path.empty() ? nullptr : dlopen(path.c_str(), RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return nullptr;
    const auto getTools = reinterpret_cast<IKxTools* (*)(int)>(dlsym(library, "GetKxToolsDLL"));
    IKxTools* tools = getTools ? getTools(IKxTools::VERSION) : nullptr;
    dlclose(library);
    return tools;
}

}   // namespace

bool EqualsNoCase(std::wstring_view a, std::wstring_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](wchar_t x, wchar_t y) { return FoldCase(x) == FoldCase(y); });
}

bool StartsWithNoCase(std::wstring_view text, std::wstring_view start)
{
    return EqualsNoCase(text.substr(0, start.size()), start);
}

bool LessNoCase::operator()(const std::wstring& a, const std::wstring& b) const
{
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [](wchar_t x, wchar_t y) { return FoldCase(x) < FoldCase(y); });
}

wchar_t* AllocateText(std::wstring_view text)
{
    const size_t bytes = (text.size() + 1) * sizeof(wchar_t);
    IKxTools* tools = GetLoadedTools();
    auto* result = static_cast<wchar_t*>(tools ? tools->Alloc(bytes) : std::malloc(bytes));
    if (!result)
        return nullptr;
    std::memcpy(result, text.data(), text.size() * sizeof(wchar_t));
    result[text.size()] = 0;
    return result;
}
