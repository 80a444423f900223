#pragma once

#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxWndPtr.h"
#include "platform/tools/Tools.h"

#include <optional>

// While it lives, the window that a dialog stands before takes no keys and clicks. Main thread only.
class QuietWindow
{
public:
    explicit QuietWindow(unsigned long nWindow)
    {
        IKxDisplayService* pDisplay = nWindow ? Tools::Get().GetDisplayService(true) : nullptr;
        KxWnd* pWindow = pDisplay ? pDisplay->GetWindowRegistry(true)->Find(nWindow, false) : nullptr;
        if (!pWindow || !pWindow->IsWindowEnabled(false))
            return;   // none of ours, or quiet already
        m_pWindow = pWindow;
        m_probe.emplace(pWindow);
        pWindow->EnableWindow(false);
    }
    QuietWindow(const QuietWindow&) = delete;
    QuietWindow& operator=(const QuietWindow&) = delete;
    ~QuietWindow()
    {
        if (m_probe && !m_probe->IsDeleted())
            m_pWindow->EnableWindow(true);
    }

private:
    KxWnd* m_pWindow = nullptr;
    std::optional<KxWndDeleteProbe> m_probe;
};
