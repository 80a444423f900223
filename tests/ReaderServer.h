/*
 * Starts a Python server as a child process and talks to it through two pipes. The constructor
 * returns once the server has printed its port, from which the address is built; the destructor
 * closes the pipes and waits for the child.
 */
#pragma once

#include <cstdint>
#include <cstdlib>
#include <fcntl.h>
#include <stdexcept>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

// The server of server.py on this machine, ended with the object.
class ReaderServer
{
public:
    explicit ReaderServer(const std::string& certificate = "")
    {
        int input[2], output[2];
        // Closed on exec, so the child keeps only the copies that dup2 makes as its input and
        // output.
        if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0)
            throw std::runtime_error("no pipes");
        m_nProcess = fork();
        if (m_nProcess == 0)
        {
            dup2(input[0], 0);
            dup2(output[1], 1);
            // Without a certificate the null pointer ends the argument list one place earlier.
            execlp("python3", "python3", KX_TEST_DATA "/../server.py",
                   certificate.empty() ? nullptr : certificate.c_str(), nullptr);
            _exit(127);
        }
        // With our copy of the writing end closed, a child that dies ends the output, and ReadLine
        // returns instead of waiting forever.
        close(input[0]);
        close(output[1]);
        m_nInput = input[1];
        m_nOutput = output[0];
        setenv("no_proxy", "127.0.0.1", 1);
        const std::string port = ReadLine();
        if (port.empty())
            throw std::runtime_error("the server did not start");
        m_address = (certificate.empty() ? "http://127.0.0.1:" : "https://127.0.0.1:") + port + "/";
    }
    ~ReaderServer()
    {
        // Comes before the wait, so the server sees the end of its input.
        close(m_nInput);
        close(m_nOutput);
        waitpid(m_nProcess, nullptr, 0);
    }
    ReaderServer(const ReaderServer&) = delete;
    ReaderServer& operator=(const ReaderServer&) = delete;

    std::wstring GetURL(const std::wstring& path) const
    {
        return std::wstring(m_address.begin(), m_address.end()) + path;
    }
    std::string ReadLine()   // of what the server prints
    {
        std::string line;
        for (char c = 0; read(m_nOutput, &c, 1) == 1 && c != '\n';)
            line += c;
        return line;
    }
    static std::string GetContent()
    {
        std::string content(600000, 0);
        // The second term shifts the pattern every 251 bytes; without it the content would repeat
        // every 256.
        for (size_t i = 0; i < content.size(); i++)
            content[i] = static_cast<char>(i * 7 + i / 251);
        return content;
    }

private:
    pid_t m_nProcess = -1;
    int m_nInput = -1;
    int m_nOutput = -1;
    std::string m_address;
};
