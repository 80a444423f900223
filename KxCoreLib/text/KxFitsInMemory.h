#pragma once

#include <exception>

// Calls what takes in data from outside, of a size that nobody here has chosen. False also when there is not the
// memory.
template <class F>
bool FitsInMemory(F takeIn)
{
    try
    {
        return takeIn();
    }
    catch (const std::exception&)
    {
        return false;
    }
}
