#pragma once

#include <locale.h>

// The user's order of texts, numbers and messages, and the letters of all languages. The process belongs to a player:
// what it has set stays as it is, and nothing here depends on it.
inline locale_t GetUserLocale()
{
    static const locale_t locale = []
    {
        const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        const locale_t user = newlocale(LC_COLLATE_MASK | LC_NUMERIC_MASK | LC_MESSAGES_MASK, "", letters);
        return user ? user : letters;
    }();
    return locale;
}
