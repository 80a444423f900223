#include "platform/image/SharedPixels.h"

#include "platform/image/Desktop.h"

#include <atomic>
#include <sys/ipc.h>
#include <sys/shm.h>

namespace
{

// What Xlib sends in one piece. Xwayland shows windows between two pieces, with an empty strip at the bottom.
constexpr size_t LEAST_BYTES = 1 << 18;

std::atomic<bool> s_bRefused;   // the server could not reach the memory, and will not later

}   // namespace

std::unique_ptr<SharedPixels> SharedPixels::Create(_XDisplay* pDisplay, KxSize size)
{
    const size_t nBytes = size_t(size.cx) * size_t(size.cy) * sizeof(uint32_t);
    if (!pDisplay || nBytes < LEAST_BYTES || s_bRefused || !XShmQueryExtension(pDisplay))
        return nullptr;
    const int nId = shmget(IPC_PRIVATE, nBytes, IPC_CREAT | 0600);
    if (nId < 0)
        return nullptr;
    void* pMemory = shmat(nId, nullptr, 0);
    std::unique_ptr<SharedPixels> pixels;
    if (pMemory != reinterpret_cast<void*>(-1))
    {
        pixels.reset(new SharedPixels);
        pixels->m_segment.shmid = nId;
        pixels->m_segment.shmaddr = static_cast<char*>(pMemory);
        pixels->m_segment.readOnly = True;
        XShmAttach(pDisplay, &pixels->m_segment);
        XSync(pDisplay, False);
        // A server elsewhere may have failed, or have taken other memory with the same number.
        shmid_ds state{};
        if (shmctl(nId, IPC_STAT, &state) == 0 && state.shm_nattch > 1)
            pixels->m_pDisplay = pDisplay;
        else
        {
            s_bRefused = true;
            pixels.reset();
        }
    }
    shmctl(nId, IPC_RMID, nullptr);   // it goes with its last user
    return pixels;
}

SharedPixels::~SharedPixels()
{
    // The connection may have been closed meanwhile, which lets go of the memory too.
    if (m_pDisplay && Desktop::GetDisplay() == m_pDisplay)
        XShmDetach(m_pDisplay, &m_segment);
    shmdt(m_segment.shmaddr);
}

void SharedPixels::Put(const KxDrawTarget& target, XImage& image, KxPoint position, const KxRect& part)
{
    image.obdata = reinterpret_cast<char*>(&m_segment);
    XShmPutImage(target.m_pDisplay, target.m_nWindow, target.m_pContext, &image, part.left, part.top, position.x,
                 position.y, unsigned(part.right - part.left), unsigned(part.bottom - part.top), False);
    m_nLastRequest = XNextRequest(target.m_pDisplay) - 1;
}

void SharedPixels::WaitForServer()
{
    if (Desktop::GetDisplay() == m_pDisplay && XLastKnownRequestProcessed(m_pDisplay) < m_nLastRequest)
        XSync(m_pDisplay, False);
}
