#include "platform/reader/InternetReader.h"
#include "platform/reader/LocalReader.h"
#include "platform/reader/MemoryReader.h"
#include "platform/reader/SocketReader.h"
#include "platform/reader/WrappingReader.h"

#include <cwchar>

namespace
{

// Runs a factory; without memory there is no reader.
template <typename Factory>
IKxReader* Make(Factory factory)
{
    return Guard<IKxReader*>(nullptr, factory);
}

}   // namespace

// The loader leaves the library mapped when it is closed, so Attach and Detach bracket each use.
extern "C" [[gnu::visibility("default")]] int Attach(int64_t)
{
    return curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
}

extern "C" [[gnu::visibility("default")]] void Detach()
{
    curl_global_cleanup();
}

// Each factory gives a new reader, owned by the caller, or null. A reader handed in is owned by the new one.

extern "C" [[gnu::visibility("default")]] IKxReader* CreateInternetReaderDLL(const wchar_t* pName)
{
    return Make([&] { return new InternetReader(ResourceName(pName)); });
}

extern "C" [[gnu::visibility("default")]] IKxReader* CreateLocalReaderDLL(const wchar_t* pName)
{
    return Make([&] { return new LocalReader(ResourceName(pName).m_name); });
}

extern "C" [[gnu::visibility("default")]] IKxReader* CreateGenericReaderDLL(const wchar_t* pName)
{
    const auto make = [&]() -> IKxReader*
    {
        ResourceName name(pName);
        if (name.m_bURL)
            return new InternetReader(std::move(name));
        return new LocalReader(std::move(name.m_name));
    };
    return Make(make);
}

extern "C" [[gnu::visibility("default")]] IKxReader* CreateMemoryReaderDLL(const void* pData, size_t nBytes, bool bCopy)
{
    const std::string_view data(static_cast<const char*>(pData), nBytes);
    return Make([&] { return bCopy ? new MemoryReader(std::string(data)) : new MemoryReader(data); });
}

// The text as UTF-8 or as its wide characters; a negative length means up to the terminator.
extern "C" [[gnu::visibility("default")]] IKxReader* CreateStringReaderDLL(const wchar_t* pText, bool bUTF8,
                                                                           int nLength)
{
    const std::wstring_view text(pText, nLength < 0 ? std::wcslen(pText) : size_t(nLength));
    const std::string_view wide(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(wchar_t));
    return Make([&] { return new MemoryReader(bUTF8 ? ToUTF8(text) : std::string(wide)); });
}

extern "C" [[gnu::visibility("default")]] IKxReader* CreateTruncatingReaderDLL(IKxReader* pReader,
                                                                               const int64_t* pLength)
{
    return Make([&] { return new TruncatingReader(pReader, *pLength); });
}

extern "C" [[gnu::visibility("default")]] IKxReader* CreateBufferedReaderDLL(IKxReader* pReader)
{
    return Make([&] { return new BufferedReader(pReader); });
}

extern "C" [[gnu::visibility("default")]] IKxReader* CreateSocketReaderDLL(const wchar_t*, bool)
{
    return Make([] { return new SocketReader; });
}
