#pragma once

#include "platform/tools/display/Connection.h"

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

union _XEvent;

// Keeps what a window of the program copied, and hands it to other programs. It does so on a thread and a connection of
// its own: the dialog that the text came from may be closed, and nobody may be running the event queue any more.
class Clipboard
{
public:
    explicit Clipboard(Connection& windows);
    ~Clipboard() { Stop(); }
    Clipboard(const Clipboard&) = delete;
    Clipboard& operator=(const Clipboard&) = delete;

    void OnCopying() { m_bCopied = true; }   // a window is about to offer something
    void TakeOver();                         // what was copied, if anything was
    void Forward(const _XEvent& request);    // another program asked the window that copied
    void Stop();

private:
    struct CContent
    {
        unsigned long m_nType;
        std::string m_data;
    };
    // A content above the request size goes in pieces, each when the one before was taken.
    struct CTransfer
    {
        unsigned long m_nRequestor;
        unsigned long m_nProperty;
        std::shared_ptr<const CContent> m_content;
        size_t m_nSent;
        std::chrono::steady_clock::time_point m_end;
    };

    bool Start();
    void Offer(CContent content);
    void Run();
    void OnEvent(const _XEvent& event);
    void Answer(const _XEvent& event);
    bool Convert(unsigned long nRequestor, unsigned long nTarget, unsigned long nProperty);
    void Continue(unsigned long nRequestor, unsigned long nProperty);

    Connection& m_windows;
    std::atomic<bool> m_bCopied = false;

    Connection m_connection;
    unsigned long m_nWindow = 0;
    std::thread m_thread;
    std::atomic<bool> m_bStop = false;
    int m_nWakeUp = -1;   // of the thread
    std::mutex m_lock;
    std::shared_ptr<const CContent> m_content;   // m_lock
    std::vector<CTransfer> m_transfers;          // of the thread
};
