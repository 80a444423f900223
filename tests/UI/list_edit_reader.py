# Reads a stored list from standard input and prints its values: UTF-32 as hex digits, a blank, the check.
import sys

text = sys.stdin.buffer.read().decode("utf-32-le")
tokens = []
while text:
    length, rest = text[1:].split(":", 1)
    assert text[0] == "(" and rest[int(length)] == ")"
    tokens.append(rest[:int(length)])
    text = rest[int(length) + 1:]
assert tokens[:2] == ["KXLD", "1"]
for value, check in zip(tokens[3::2], tokens[4::2]):
    print(value.encode("utf-32-le").hex(), check)
