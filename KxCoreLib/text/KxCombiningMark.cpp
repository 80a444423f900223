#include "KxCoreLib/text/KxCombiningMark.h"

#include <clocale>
#include <cwctype>

bool IsCombiningMark(wchar_t ch)
{
    constexpr wchar_t FIRST = 0x300;
    if (ch < FIRST)
        return false;
    if (ch >= 0x1160 && ch <= 0x11FF)   // the vowels and endings of Korean syllables
        return true;
    static const locale_t s_locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);   // whatever the host's is
    static const wctype_t s_nClass = s_locale ? wctype_l("combining", s_locale) : 0;
    return s_nClass && iswctype_l(wint_t(ch), s_nClass, s_locale);
}
