#pragma once

#include "interfaces/IKxDialogService.h"
#include "platform/tools/dialogs/Box.h"

#include <condition_variable>
#include <mutex>
#include <thread>

// The wait message on the screen. A thread of its own shows it in time and looks after it, because the program that it
// speaks for is busy.
class WaitBox final : public IKxWaitMessage, private Box
{
public:
    WaitBox(const wchar_t* pText, int nDelayMs, IKxWaitMessageCallback* pCallback);
    ~WaitBox() override;

    void Update(const wchar_t* pText, const wchar_t* pDetail, int nPercent) override;

private:
    void Run(std::stop_token stop, int nDelayMs);

    void DrawContent(KxRect rect) override;
    void OnPressed(CControl& control) override;
    void OnClose() override;

    IKxWaitMessageCallback* const m_pCallback;
    std::mutex m_lock;
    std::condition_variable_any m_changed;
    std::wstring m_text;       // m_lock
    std::wstring m_detail;     // m_lock
    int m_nPercent = -1;       // m_lock; below 0 unknown
    bool m_bChanged = false;   // m_lock
    std::jthread m_thread;
};
