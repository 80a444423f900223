#pragma once

#include "interfaces/IKxCmdTargetEvents.h"

#include <cstdint>
#include <functional>
#include <vector>

// Stands on the stack wherever handlers of windows are run: around each event, and around the run of a dialog or a
// menu. A handler may delete any window or row, also the one it works for. What it deletes is gone at once for
// everybody outside, but stays in memory until no handler that may still be at work with it is left on the stack. So
// nobody who calls a handler has to ask whether his own memory is still there. Each thread has its own.
class KxHandlerScope
{
public:
    enum Kind
    {
        HANDLER,
        LOOP   // only runs others: what is made in them is theirs
    };
    explicit KxHandlerScope(Kind kind = HANDLER);
    KxHandlerScope(const KxHandlerScope&) = delete;
    KxHandlerScope& operator=(const KxHandlerScope&) = delete;
    ~KxHandlerScope();

    // How many have begun. An object remembers the number at its birth, which tells who may know it.
    static int64_t GetNow();
    // Whether a handler may still be at work with an object that was born then.
    static bool MayBeInUse(int64_t nBirth);
    // The number of the outermost scope in which that may be: the object goes when it ends.
    static int64_t GetLast(int64_t nBirth) { return FindLast(nBirth)->m_nNumber; }
    static void FreeLater(int64_t nBirth, std::function<void()> free);
    // When the handler that is at work now is through; at once between two events.
    static void RunAfter(std::function<void()> call);

protected:
    // For a loop, between two events.
    void FreeGone();

private:
    static KxHandlerScope* FindLast(int64_t nBirth);

    KxHandlerScope* const m_pOuter;
    const Kind m_kind;
    const int64_t m_nNumber;
    bool m_bFreeing = false;
    std::vector<std::function<void()>> m_gone;
};

// Stands around a call of another library that runs the events of our windows until the user has answered: the scope of
// each of them in turn.
class KxForeignLoopScope : private KxHandlerScope, private IKxCmdTargetEvents
{
public:
    KxForeignLoopScope();
    ~KxForeignLoopScope();

private:
    void OnCmdTargetTimer(uint32_t nId) override;
};
