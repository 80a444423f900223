#pragma once

#include "interfaces/IKxReader.h"

#include <cstdint>
#include <memory>
#include <string>
#include <sys/types.h>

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

// A server on this machine, ended with the object.
class ReaderServer
{
public:
    explicit ReaderServer(const std::string& strCertificate = "");
    ~ReaderServer();
    ReaderServer(const ReaderServer&) = delete;
    ReaderServer& operator=(const ReaderServer&) = delete;

    std::wstring GetURL(const std::wstring& path) const;
    std::string ReadLine();   // of what the server prints
    static std::string GetContent();

private:
    pid_t m_nProcess = -1;
    int m_nInput = -1;
    int m_nOutput = -1;
    std::string m_strAddress;
};
