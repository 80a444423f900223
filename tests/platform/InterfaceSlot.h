#pragma once

#include <cstdint>
#include <cstring>

// The place of a virtual function in its table, as the calling convention writes it into the pointer.
template <typename T>
int GetSlot(T function)
{
    intptr_t offset;
    std::memcpy(&offset, &function, sizeof(offset));
    return static_cast<int>((offset - 1) / intptr_t(sizeof(void*)));
}
