#pragma once

#include "KxCoreLib/text/KxString.h"

#include <string>

// A path as the operating system takes it: UTF-8. Bytes that are no UTF-8, as in names written long ago under another
// encoding, stand in our texts as U+DC80 to U+DCFF and come out as they were, so that every file can be named.
class KxNativePath
{
public:
    explicit KxNativePath(const KxString& path);
    operator const char*() const { return m_bytes.c_str(); }
    const std::string& GetBytes() const { return m_bytes; }

    static KxString ToText(const char* pBytes);

private:
    std::string m_bytes;
};
