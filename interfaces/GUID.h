#pragma once

#include <cstdint>

// A globally unique identifier as other libraries store it: three little-endian groups, then eight bytes in order.
struct GUID
{
    uint32_t Data1;
    uint16_t Data2;
    uint16_t Data3;
    uint8_t Data4[8];

    bool operator==(const GUID&) const = default;
};
static_assert(sizeof(GUID) == 16);
