#pragma once

#include <cstddef>
#include <cstring>

// The X ids of the process's top-level popups and menus, newest last. The tools library owns the list and its memory;
// the window toolkit reads it and takes entries out in place, both on the main thread. Laid out as an array of numbers
// of the core library, whose four virtual operations stand first.
class KxWindowList
{
public:
    virtual ~KxWindowList() = default;
    virtual void SetAt(int nIndex, unsigned long nWindow, bool /*bReleaseOld*/) { m_pWindows[nIndex] = nWindow; }
    virtual void ReleaseElement(int /*nIndex*/) {}

    unsigned long GetNewest() const { return m_nCount > 0 ? m_pWindows[m_nCount - 1] : 0; }

    void Remove(unsigned long nWindow)
    {
        for (int i = 0; i < m_nCount; i++)
        {
            if (m_pWindows[i] != nWindow)
                continue;
            --m_nCount;
            std::memmove(m_pWindows + i, m_pWindows + i + 1, sizeof(*m_pWindows) * size_t(m_nCount - i));
            m_pWindows[m_nCount] = 0;
            return;
        }
    }

    int m_nCount = 0;
    int m_nCapacity = 0;
    int m_nGrowBy = -1;
    unsigned long* m_pWindows = nullptr;
};
static_assert(sizeof(KxWindowList) == 32);
