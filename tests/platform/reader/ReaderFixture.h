#pragma once

#include "interfaces/IKxReader.h"
#include "tests/ReaderServer.h"

#include <memory>
#include <string>

// The reader library as a foreign caller sees it: opened at run time, known by its exports alone.
void* FindReaderExport(const char* pName);

template <typename... Arguments>
std::unique_ptr<IKxReader> MakeReader(const char* pFactory, Arguments... arguments)
{
    const auto factory = reinterpret_cast<IKxReader* (*)(Arguments...)>(FindReaderExport(pFactory));
    return std::unique_ptr<IKxReader>(factory(arguments...));
}

std::unique_ptr<IKxReader> MakeGenericReader(const std::wstring& name);

std::string ReadAll(IKxReader& reader, int nPiece = 65536);

// Copies and frees a text that the library handed out; "(null)" for none.
std::wstring TakeText(wchar_t* pText);
