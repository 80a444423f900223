#!/usr/bin/env python3
"""Writes cases "operation|input|expected" whose answers come from Python's own converters.

Input and expected are lists of hexadecimal numbers: characters, bytes, or the 64 bits of a number.
"""
import base64
import html
import json
import random
import struct
import urllib.parse

random.seed(20)
CASES = 400


def case(operation, source, expected):
    print(operation, *(" ".join(f"{n:x}" for n in numbers) for numbers in (source, expected)), sep="|")


def chars(text):
    return [ord(c) for c in text]


def random_text(first=1):
    ranges = [(first, 0x7F)] * 4 + [(0xA0, 0x7FF), (0x800, 0xD7FF), (0xE000, 0xFFFD), (0x10000, 0x10FFFF)]
    kinds = random.sample(ranges, random.randint(1, 5))
    return "".join(chr(random.randint(*random.choice(kinds))) for _ in range(random.choice([1, 7, 30, 300])))


def random_integer():
    return random.choice([-1, 1]) * random.getrandbits(random.randint(0, 63))


def in_base(value, base):
    digits = ""
    while value or not digits:
        digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[value % base] + digits
        value //= base
    return digits


def as_bits(value):
    return struct.unpack("<Q", struct.pack("<d" if isinstance(value, float) else "<q", value))


for _ in range(CASES):
    text = random_text()
    case("utf8", chars(text), text.encode())
    case("from_utf8", text.encode(), chars(text))
    utf16 = [n for (n,) in struct.iter_unpack("<H", text.encode("utf-16-le"))]
    case("utf16", chars(text), utf16)
    case("from_utf16", utf16, chars(text))
    case("latin1", chars(text), text.encode("latin-1", "replace"))
    for encoding in ("utf-8-sig", "utf-16"):
        case("detect", text.encode(encoding), chars(text))

    data = random.randbytes(random.randint(1, 200))
    case("hex", data, chars(data.hex().upper()))
    case("from_hex", chars(data.hex()), data)
    case("base64", data, base64.b64encode(data))
    case("from_base64", base64.b64encode(data), data)
    lines = base64.b64encode(data).decode()
    lines = "\n".join(lines[n : n + 64] for n in range(0, len(lines), 64))
    case("base64_lines", data, chars(lines))
    case("from_base64", chars(lines.replace("\n", "\r\n") + "\r\n"), data)

    case("url", chars(text), chars(urllib.parse.quote(text, safe="")))
    case("from_url", chars(urllib.parse.quote_plus(text)), chars(text))
    case("from_url", chars(urllib.parse.quote_plus(text, safe=text[::2].replace("%", "").replace("+", ""))), chars(text))
    case("entities", chars(text), chars(html.escape(text, quote=False).replace('"', "&quot;")))
    forms = [lambda c: c if c != "&" else "&amp;", lambda c: f"&#{ord(c)};", lambda c: f"&#x{ord(c):X};"]
    case("from_entities", chars("".join(random.choice(forms)(c) for c in text)), chars(text))
    plain = random_text(0x20).replace("\\", "/").replace('"', "'").replace("\x7f", "")
    case("from_escapes", chars(json.dumps(plain)[1:-1]), chars(plain))

    value = random_integer()
    base = random.randint(2, 36)
    if abs(value) < base**29:
        case(f"number_{base}", as_bits(value), chars("-" * (value < 0) + in_base(abs(value), base)))
    case("number_grouped", as_bits(value), chars(f"{value:,}"))
    case("from_number", chars(f" {value}x"), as_bits(value))
    case("from_number32", chars(str(value)), as_bits(max(-(2**31) + 1, min(value, 2**31 - 1))))

    # No value lies near the middle between two results, where rounding half up and half to even differ.
    decimals = random.randint(0, 8)
    real = (random.randint(-(10**13), 10**13) + random.uniform(-0.4, 0.4)) / 10**decimals
    case(f"double_{decimals}", as_bits(real), chars(f"{real:.{decimals}f}"))
    case("from_double", chars(repr(real)), chars(f"{real:.3f}"))
    thousandths = random.randint(-(10**12), 10**12)
    case("from_double", chars(f"{thousandths}e-3"), chars(f"{thousandths / 1000:.3f}"))
