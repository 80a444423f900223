#pragma once

#include "interfaces/KxWnd.h"

// Told by a window's destructor that the window goes.
class IKxWndDeleteProbe
{
public:
    virtual void OnWindowDeleted(KxWnd* pWindow) = 0;

protected:
    ~IKxWndDeleteProbe() = default;
};

// Stands on the stack around a call that may delete the window, which must not be null.
class KxWndDeleteProbe final : public IKxWndDeleteProbe
{
public:
    explicit KxWndDeleteProbe(KxWnd* pWindow) : m_pWindow(pWindow) { m_pWindow->AddDeleteProbe(this); }
    KxWndDeleteProbe(const KxWndDeleteProbe&) = delete;
    KxWndDeleteProbe& operator=(const KxWndDeleteProbe&) = delete;
    ~KxWndDeleteProbe()
    {
        if (!m_bDeleted)
            m_pWindow->RemoveDeleteProbe(this);
    }

    void OnWindowDeleted(KxWnd* /*pWindow*/) override { m_bDeleted = true; }

    bool IsDeleted() const { return m_bDeleted; }
    // What a handler asks before it goes on with its own window.
    bool IsWindow() const { return !m_bDeleted && m_pWindow->IsWindow(); }

private:
    KxWnd* m_pWindow;
    bool m_bDeleted = false;
};

// A reference to a window, empty from the moment the window is deleted. An X window that the toolkit does not know is
// stood for by a wrapper, which the reference owns. Each copy is used by one thread at a time.
class KxWndPtr : public IKxWndDeleteProbe
{
public:
    KxWndPtr() = default;
    KxWndPtr(KxWnd* pWindow) { Attach(pWindow); }   // NOLINT: a window may be given wherever a reference is asked for
    KxWndPtr(const KxWndPtr& other) : IKxWndDeleteProbe() { Assign(other); }
    KxWndPtr& operator=(const KxWndPtr& other)
    {
        Assign(other);
        return *this;
    }
    virtual ~KxWndPtr() { Release(); }

    void OnWindowDeleted(KxWnd* /*pWindow*/) override { m_pWindow = nullptr; }

    void Release()
    {
        KxWnd* pWindow = m_pWindow;
        const Mode mode = m_mode;
        m_pWindow = nullptr;
        m_mode = Mode::Empty;
        if (!pWindow)
            return;
        if (mode == Mode::Registered)
            pWindow->RemoveDeleteProbe(this);
        else
            delete pWindow;
    }

    void Attach(KxWnd* pWindow)
    {
        if (pWindow && pWindow == m_pWindow && m_mode == Mode::Registered)
            return;
        if (pWindow && pWindow->GetState() == KxWndState::Wrapper)
        {
            AttachHandle(pWindow->GetHandle(), false);
            return;
        }
        Release();
        if (!pWindow)
            return;
        m_pWindow = pWindow;
        m_mode = Mode::Registered;
        pWindow->AddDeleteProbe(this);
    }

    // The toolkit's window with this X id, else a wrapper; 0 for none. Each library defines this for itself.
    void AttachHandle(unsigned long nWindow, bool bFlag);

    void Assign(const KxWndPtr& other)
    {
        if (&other == this)
            return;
        if (other.m_pWindow && other.m_mode == Mode::Wrapper)
            AttachHandle(other.m_pWindow->GetHandle(), false);
        else
            Attach(other.m_pWindow);
    }

    bool IsValid() const { return m_pWindow != nullptr; }
    bool IsWindow() const { return m_pWindow && m_pWindow->IsWindow(); }
    explicit operator bool() const { return IsValid(); }
    KxWnd* Get() const { return m_pWindow; }
    KxWnd* operator->() const { return m_pWindow; }

    unsigned long GetHandle() const { return m_pWindow ? m_pWindow->GetHandle() : 0; }
    uint32_t GetStyle() const { return m_pWindow ? m_pWindow->GetStyle() : 0; }
    KxString GetWindowText() const;   // defined by the core library, which knows the string
    void SetWindowText(const KxString& text) const
    {
        if (m_pWindow)
            m_pWindow->SetWindowText(text);
    }
    void SetSticky(bool bSticky) const
    {
        if (m_pWindow)
            m_pWindow->SetSticky(bSticky);
    }

    // Whether both mean the same window; two empty ones do.
    friend bool operator==(const KxWndPtr& a, const KxWndPtr& b)
    {
        if (a.IsWrapper() || b.IsWrapper())
            return a.GetHandle() == b.GetHandle();
        return a.m_pWindow == b.m_pWindow;
    }

protected:
    enum class Mode : uint32_t
    {
        Empty,
        Registered,   // as a probe of the window
        Wrapper       // which is owned
    };

    bool IsWrapper() const { return m_pWindow && m_mode == Mode::Wrapper; }

    KxWnd* m_pWindow = nullptr;
    Mode m_mode = Mode::Empty;
};
static_assert(sizeof(KxWndPtr) == 24);

// A reference whose holder knows the window's class. Never holds a wrapper.
template <typename T>
class KxTypedWndPtr : public KxWndPtr
{
public:
    KxTypedWndPtr() = default;
    KxTypedWndPtr(T* pWindow) : KxWndPtr(pWindow) {}   // NOLINT: as the base

    T* Get() const { return static_cast<T*>(m_pWindow); }
    T* operator->() const { return Get(); }
};
