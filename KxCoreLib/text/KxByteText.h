#pragma once

// How the bytes of a text are read and written. Reading any other code takes 8-bit text; writing it fails.
enum TextEncoding : unsigned
{
    TEXT_DETECT = 0,   // reading only
    TEXT_LATIN1 = 1,
    TEXT_UTF8 = 2,
    TEXT_UTF16 = 3,         // little-endian with a byte order mark; when reading, the mark may be missing or reversed
    TEXT_UTF16_PLAIN = 4,   // writing only: little-endian without a mark
    TEXT_UTF8_MARK = 5,     // with a byte order mark, which may be missing when reading
    TEXT_UTF32 = 6,         // reading only
};
