#pragma once

#include "interfaces/IKxReader.h"

#include <atomic>

// Runs what may run out of memory and then gives the fallback: no exception leaves the library.
template <typename Result, typename Action>
Result Guard(Result fallback, Action action) noexcept
{
    try
    {
        return action();
    }
    catch (...)
    {
        return fallback;
    }
}

// What a reader answers as long as its kind has nothing better.
class BasicReader : public IKxReader
{
public:
    bool Create() override { return false; }
    void Reserved5() override {}
    int Write(const void*, int) override { return 0; }
    void Reserved9() override {}
    bool Truncate() override { return false; }
    void Reserved13() override {}
    void Reserved14() override {}
    void Reserved15() override {}
    wchar_t* GetInfo(const wchar_t*) override { return nullptr; }
    void SetTimeout(int) override {}
    void SetPostData(const void*, int64_t) override {}
    void SetRequestItems(const wchar_t*) override {}
    void SetRequestItem(const wchar_t*, const wchar_t*) override {}
    bool Abort() override { return false; }
    wchar_t* GetAddressList() override { return nullptr; }
};

// Tells the operation that runs under a reader's lock to give up, because another thread waits to close the reader.
class Interruption
{
public:
    bool IsRaised() const { return m_nClosing > 0 || m_bAborted; }
    void BeginClose() { ++m_nClosing; }
    void EndClose() { --m_nClosing; }
    void Abort() { m_bAborted = true; }   // for good: an Open that comes a moment later fails too

private:
    std::atomic<int> m_nClosing{0};
    std::atomic<bool> m_bAborted{false};
};
