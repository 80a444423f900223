/*
 * Shows a progress window from a thread of its own, so that it reacts while the caller works.
 * Update only stores new values under m_lock and wakes Run, which does the drawing and takes the
 * box's events. The destructor stops that thread before it closes the window.
 */
#include "platform/tools/dialogs/WaitBox.h"

#include "platform/tools/Language.h"
#include "platform/tools/skin/Palette.h"
#include "platform/tools/skin/Screen.h"

#include <algorithm>
#include <utility>

namespace
{

constexpr int WIDTH = 360;

}   // namespace

WaitBox::WaitBox(const wchar_t* pText, int nDelayMs, IKxWaitMessageCallback* pCallback)
    : m_pCallback(pCallback), m_text(pText ? pText : L"")
{
    if (m_pCallback)
        m_controls.push_back({Language::Translate(L"Cancel")});
    // Started last, since the thread uses the controls and the text set above.
    m_thread = std::jthread([this, nDelayMs](std::stop_token stop) { Run(stop, nDelayMs); });
}

WaitBox::~WaitBox()
{
    m_thread.request_stop();
    // Joined before Close, so that Run can't open or draw the window afterwards.
    m_thread.join();
    Close();
}

void WaitBox::Update(const wchar_t* pText, const wchar_t* pDetail, int nPercent)
{
    std::lock_guard lock(m_lock);
    // Null or empty text keeps the previous one, whereas a null detail clears the old detail.
    if (pText && *pText)
        m_text = pText;
    m_detail = pDetail ? pDetail : L"";
    m_nPercent = nPercent;
    m_bChanged = true;
    m_changed.notify_one();
}

void WaitBox::Run(std::stop_token stop, int nDelayMs)
{
    std::unique_lock lock(m_lock);
    // The condition is never true, so only the delay or a stop ends this wait. Work finished
    // sooner shows no window.
    m_changed.wait_for(lock, stop, std::chrono::milliseconds(nDelayMs), [] { return false; });
    if (stop.stop_requested())
        return;
    const std::wstring title = m_text;
    lock.unlock();
    if (!Open(title, {Scale(WIDTH), 2 * GetTextHeight() + Scale(14)}, 0))
        return;
    lock.lock();
    while (!stop.stop_requested())
    {
        // Wakes after 50 ms even without news, to handle clicks and keys.
        m_changed.wait_for(lock, stop, std::chrono::milliseconds(50), [this] { return m_bChanged; });
        const bool bChanged = std::exchange(m_bChanged, false);
        // Redraw takes the boxes' lock and then m_lock in DrawContent; holding m_lock here would
        // reverse that order and could deadlock with a thread handling an event.
        lock.unlock();
        if (bChanged)
            Redraw();
        ProcessOwnEvents();
        lock.lock();
    }
}

void WaitBox::DrawContent(KxRect rect)
{
    std::lock_guard lock(m_lock);
    const int nLine = GetTextHeight();
    DrawText(m_text, {rect.left, rect.top, rect.right, rect.top + nLine}, Palette::TEXT, KX_TEXT_ONE_LINE);
    DrawText(m_detail, {rect.left, rect.top + nLine, rect.right, rect.top + 2 * nLine}, Palette::SECOND_TEXT,
             KX_TEXT_ONE_LINE);
    // A negative percentage means no bar.
    if (m_nPercent < 0)
        return;
    rect.top = rect.bottom - Scale(6);
    DrawPart(L"ProgressBar", L"Back", rect, 0);
    // At 40 percent, a width of 360 gives 144; values above 100 count as 100.
    rect.right = rect.left + (rect.right - rect.left) * std::min(m_nPercent, 100) / 100;
    DrawPart(L"ProgressBar", L"Front", rect, 0);
}

void WaitBox::OnPressed(CControl&)
{
    // The only button exists only with a callback, so no check is needed. The boxes' lock is held
    // during the call.
    m_pCallback->OnCancel();
}

void WaitBox::OnClose()
{
    if (m_pCallback)
        m_pCallback->OnCancel();
}
