#pragma once

bool AppendTextToFile(const wchar_t* pFileName, const wchar_t* pText);   // as 8-bit characters; makes the file
