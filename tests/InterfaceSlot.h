#pragma once

#include <cstdint>
#include <cstring>

// The place of a virtual function in its table. A pointer to the function begins with the entry's offset: x86 adds 1 to
// mark it as virtual, which the division drops, and ARM keeps the mark elsewhere.
template <typename T>
int GetSlot(T function)
{
    intptr_t offset;
    std::memcpy(&offset, &function, sizeof(offset));
    return int(offset / intptr_t(sizeof(void*)));
}
