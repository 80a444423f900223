#pragma once

#include <type_traits>

// A text that a library returns by value: one pointer, or null, from the shared allocator (IKxTools::Alloc). The
// receiver copies it and frees it with IKxTools::Free. It must stay trivially copyable to come back in a register.
struct KxLibraryText
{
    wchar_t* m_pText;
};
static_assert(sizeof(KxLibraryText) == 8 && std::is_trivially_copyable_v<KxLibraryText>);
