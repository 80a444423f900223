#pragma once

#include "interfaces/KxDrawTarget.h"
#include "interfaces/KxGeometry.h"

#include <X11/Xlib.h>
#include <X11/extensions/XShm.h>
#include <cstdint>
#include <memory>

// Memory for a large picture that the X server reads by itself. Through the connection it would go in many small
// pieces, each of which the server has to wait for.
class SharedPixels
{
public:
    // Null for small pictures, and where the server cannot reach the memory: on another machine, or in a sandbox.
    static std::unique_ptr<SharedPixels> Create(_XDisplay* pDisplay, KxSize size);
    ~SharedPixels();
    SharedPixels(const SharedPixels&) = delete;
    SharedPixels& operator=(const SharedPixels&) = delete;

    unsigned char* Get() const { return reinterpret_cast<unsigned char*>(m_segment.shmaddr); }
    void Put(const KxDrawTarget& target, XImage& image, KxPoint position, const KxRect& part);
    // Before the next picture is drawn: the server reads what lies in the memory when it gets to it.
    void WaitForServer();

private:
    SharedPixels() = default;

    _XDisplay* m_pDisplay = nullptr;   // where the memory is known; null for nowhere
    XShmSegmentInfo m_segment{};
    unsigned long m_nLastRequest = 0;   // the last one that reads the memory
};
