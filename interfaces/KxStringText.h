#pragma once

class KxString;

// The text of a caller's string, for libraries that do not know the class: a string is one pointer to its text.
inline const wchar_t* GetKxStringText(const KxString& str)
{
    return *reinterpret_cast<const wchar_t* const*>(&str);
}
