#pragma once

// Whether a character is part of the letter before it, as the accent of a decomposed letter is. File names from a Mac
// are written so.
bool IsCombiningMark(wchar_t ch);
