#pragma once

// A window whose content the middle mouse button scrolls.
class IMiddleScrollOwner
{
public:
    virtual void Scroll(int nX, int nY) = 0;   // in pixels, positive towards the end

protected:
    ~IMiddleScrollOwner() = default;
};
