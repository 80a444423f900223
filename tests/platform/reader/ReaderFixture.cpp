#include "tests/platform/reader/ReaderFixture.h"

#include "interfaces/IKxTools.h"

#include <cstdlib>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{

std::filesystem::path GetProgramFolder()
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

void* OpenLibrary(const char* pName)
{
    void* library = dlopen((GetProgramFolder() / pName).c_str(), RTLD_LAZY | RTLD_NODELETE);
    if (!library)
        throw std::runtime_error(dlerror());
    return library;
}

void* OpenReaderLibrary()
{
    void* library = OpenLibrary("libKxReader.so");
    reinterpret_cast<void (*)(int64_t)>(dlsym(library, "Attach"))(100);
    return library;
}

IKxTools* OpenTools()
{
    void* factory = dlsym(OpenLibrary("libKxTools.so"), "GetKxToolsDLL");
    return reinterpret_cast<IKxTools* (*)(int)>(factory)(IKxTools::VERSION);
}

}   // namespace

void* FindReaderExport(const char* pName)
{
    static void* const library = OpenReaderLibrary();
    return dlsym(library, pName);
}

std::unique_ptr<IKxReader> MakeGenericReader(const std::wstring& name)
{
    return MakeReader("CreateGenericReaderDLL", name.c_str());
}

std::string ReadAll(IKxReader& reader, int nPiece)
{
    std::string all, piece(nPiece, 0);
    for (int bytes = nPiece; bytes == nPiece; all.append(piece, 0, bytes))
        bytes = reader.Read(piece.data(), nPiece);
    return all;
}

std::wstring TakeText(wchar_t* pText)
{
    static IKxTools* const tools = OpenTools();
    const std::wstring text = pText ? pText : L"(null)";
    tools->Free(pText);
    return text;
}

ReaderServer::ReaderServer(const std::string& strCertificate)
{
    const auto script = GetProgramFolder() / "../../../tests/platform/reader/server.py";
    int input[2], output[2];
    if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0)
        throw std::runtime_error("no pipes");
    m_nProcess = fork();
    if (m_nProcess == 0)
    {
        dup2(input[0], 0);
        dup2(output[1], 1);
        execlp("python3", "python3", script.c_str(), strCertificate.empty() ? nullptr : strCertificate.c_str(),
               nullptr);
        _exit(127);
    }
    close(input[0]);
    close(output[1]);
    m_nInput = input[1];
    m_nOutput = output[0];
    setenv("no_proxy", "127.0.0.1", 1);
    const std::string port = ReadLine();
    if (port.empty())
        throw std::runtime_error("the server did not start");
    m_strAddress = (strCertificate.empty() ? "http://127.0.0.1:" : "https://127.0.0.1:") + port + "/";
}

ReaderServer::~ReaderServer()
{
    close(m_nInput);
    close(m_nOutput);
    waitpid(m_nProcess, nullptr, 0);
}

std::wstring ReaderServer::GetURL(const std::wstring& path) const
{
    return std::wstring(m_strAddress.begin(), m_strAddress.end()) + path;
}

std::string ReaderServer::ReadLine()
{
    std::string line;
    for (char c = 0; read(m_nOutput, &c, 1) == 1 && c != '\n';)
        line += c;
    return line;
}

std::string ReaderServer::GetContent()
{
    std::string content(600000, 0);
    for (size_t i = 0; i < content.size(); ++i)
        content[i] = static_cast<char>(i * 7 + i / 251);
    return content;
}
