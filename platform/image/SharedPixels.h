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
    // Returns when the server is through with it, so that the next picture may be drawn.
    void Put(const KxDrawTarget& target, XImage& image, KxPoint position, const KxRect& part);

private:
    SharedPixels() = default;

    _XDisplay* m_pDisplay = nullptr;   // where the memory is known; null for nowhere
    XShmSegmentInfo m_segment{};
};
