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

#pragma GCC visibility push(default)

// Each factory gives a new reader, owned by the caller, or null. A reader handed in is owned by the new one.
extern "C"
{

    // The loader leaves the library mapped when it is closed, so these two bracket each use.
    int Attach(int64_t)
    {
        return curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    }

    void Detach()
    {
        curl_global_cleanup();
    }

    IKxReader* CreateInternetReaderDLL(const wchar_t* pName)
    {
        return Make([&] { return new InternetReader(ResourceName(pName)); });
    }

    IKxReader* CreateLocalReaderDLL(const wchar_t* pName)
    {
        return Make([&] { return new LocalReader(ResourceName(pName).m_strName); });
    }

    IKxReader* CreateGenericReaderDLL(const wchar_t* pName)
    {
        return Make(
            [&]() -> IKxReader*
            {
                ResourceName name(pName);
                if (name.m_bURL)
                    return new InternetReader(std::move(name));
                return new LocalReader(std::move(name.m_strName));
            });
    }

    IKxReader* CreateMemoryReaderDLL(const void* pData, size_t nBytes, bool bCopy)
    {
        return Make(
            [&]
            {
                const std::string_view data(static_cast<const char*>(pData), nBytes);
                return bCopy ? new MemoryReader(std::string(data)) : new MemoryReader(data);
            });
    }

    // The text as UTF-8 or as its wide characters; a negative length means up to the terminator.
    IKxReader* CreateStringReaderDLL(const wchar_t* pText, bool bUTF8, int nLength)
    {
        return Make(
            [&]
            {
                const std::wstring_view text(pText, nLength < 0 ? std::wcslen(pText) : nLength);
                const std::string wide(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(wchar_t));
                return new MemoryReader(bUTF8 ? ToUTF8(text) : wide);
            });
    }

    IKxReader* CreateTruncatingReaderDLL(IKxReader* pReader, const int64_t* pLength)
    {
        return Make([&] { return new TruncatingReader(pReader, *pLength); });
    }

    IKxReader* CreateBufferedReaderDLL(IKxReader* pReader)
    {
        return Make([&] { return new BufferedReader(pReader); });
    }

    IKxReader* CreateSocketReaderDLL(const wchar_t*, bool)
    {
        return Make([] { return new SocketReader; });
    }

}   // extern "C"

#pragma GCC visibility pop
