#pragma once

#include "KxCoreLib/text/KxString.h"

#include <gtest/gtest.h>

// Lets failed expectations show strings as text.
inline void PrintTo(const KxString& text, std::ostream* pStream)
{
    *pStream << testing::PrintToString(std::wstring(text, size_t(text.GetLength())));
}
