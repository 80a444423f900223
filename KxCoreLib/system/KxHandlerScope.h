#pragma once

#include <functional>
#include <vector>

// Stands on the stack wherever handlers of windows are run: around each event, and around the run of a dialog or a
// menu. A handler may delete any window or row, also the one it works for. What it deletes is gone at once for
// everybody outside, but stays in memory until no handler that may still be at work with it is left on the stack. So
// nobody who calls a handler has to ask whether his own memory is still there. Each thread has its own.
class KxHandlerScope
{
public:
    KxHandlerScope();
    KxHandlerScope(const KxHandlerScope&) = delete;
    KxHandlerScope& operator=(const KxHandlerScope&) = delete;
    ~KxHandlerScope();

    // How many stand. An object remembers the number at its birth: what handlers do with it stands above that.
    static int GetDepth();
    // Whether a handler may still be at work with an object that was born at this depth.
    static bool MayBeInUse(int nBirthDepth);
    // Frees such an object when the last of them has ended.
    static void FreeLater(int nBirthDepth, std::function<void()> free);

private:
    KxHandlerScope* m_pOuter;
    int m_nDepth;
    bool m_bFreeing = false;
    std::vector<std::function<void()>> m_gone;
};
