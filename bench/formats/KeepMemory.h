#pragma once

#include <malloc.h>

// The process keeps what was freed, for all parsers alike: fetching fresh pages from the kernel takes longer than
// parsing and depends on what ran before.
inline void KeepMemory()
{
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, -1);
}
