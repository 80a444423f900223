#pragma once

#include <string>

enum class Choose
{
    File,
    Folder
};

// Lets the user choose with the desktop's own program, while our windows go on painting. Starts at the given path; the
// patterns limit what is offered: "*.png;*.jpg", or several of them with names, "Pictures|*.png;*.jpg|All files|*".
// Empty when cancelled or when there is no such program.
std::wstring ChoosePath(Choose what, unsigned long nOwner, const wchar_t* pTitle, const wchar_t* pStart,
                        const wchar_t* pPatterns);
