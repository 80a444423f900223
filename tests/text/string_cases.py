#!/usr/bin/env python3
"""Writes cases "operation, text, argument, argument, expected" whose answers come from Python's own string functions.

The fields are separated by the character U+001F.
"""
import random
import re
import sys

random.seed(104)
sys.stdout.reconfigure(encoding="utf-8")
ALPHABETS = ["ab", "ab -", "aAbB. ", "xyzäßЖ漢𝄞 ", "abcdefghijklmnopqrstuvwxyz"]


def case(*fields):
    print(*fields, sep="\x1f")


def some_text(alphabet, lengths):
    return "".join(random.choice(alphabet) for _ in range(random.choice(lengths)))


def distance(a, b):
    row = list(range(len(a) + 1))
    for i, c in enumerate(b, 1):
        row, above = [i], row
        for j, d in enumerate(a, 1):
            row.append(min(above[j] + 1, row[-1] + 1, above[j - 1] + (c != d)))
    return row[-1]


def common_length(a, b):
    row = [0] * (len(b) + 1)
    for c in a:
        above = row[:]
        for j, d in enumerate(b, 1):
            row[j] = above[j - 1] + 1 if c == d else max(above[j], row[j - 1])
    return row[-1]


def sdbm(text):
    value = 0
    for c in text:
        value = value * 65599 + ord(c)
    return value % 2**63


for _ in range(400):
    alphabet = random.choice(ALPHABETS)
    text = some_text(alphabet, [0, 1, 5, 20, 60])
    short = some_text(alphabet, [1, 1, 2, 3])
    other = some_text(alphabet, [0, 1, 2, 9])
    start, end = random.randint(0, len(text)), random.randint(0, len(text))
    step = random.randint(1, 4)

    case("find", text, short, start, text.find(short, start))
    case("rfind", text, short, 0, text.rfind(short))
    case("count", text, short, 0, text.count(short))
    case("replace", text, short, other, text.replace(short, other))
    searches = sorted({short, some_text(alphabet, [1, 2, 3])})
    case("replace_many", text, "\t".join(searches), other,
         re.sub("|".join(map(re.escape, searches)), lambda _: other, text))
    case("strip", text, short, 0, text.strip(short))
    case("slice", text, start, step, text[start::step])
    case("middle", text, start, end, text[start:end])
    case("remove", text, start, end, text[:start] + text[max(start, end):])
    case("insert", text, other, start, text[:start] + other + text[start:])
    case("lower", text, "", 0, text.lower())
    case("distance", text, other, 0, distance(text.lower(), other.lower()))
    case("common", text, other, 0, common_length(text.lower(), other.lower()))
    case("hash", text, "", 0, sdbm(text.lower()))
    case("tokens", text, short, 0, "|".join(filter(None, re.split("[" + re.escape(short) + "]", text))))
    case("groups", text, "(a+)(b?)", 0, "|".join("|".join(groups) for groups in re.findall("(a+)(b?)", text)))
