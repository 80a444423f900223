"""Prints JSON texts and what they hold: a line with the text, then one with path and value for each of its leaves, then
an empty line. Values are printed as their UTF-8 bytes in hexadecimal digits."""
import json
import random


def leaves(value, path=""):
    if isinstance(value, (dict, list)):
        items = value.items() if isinstance(value, dict) else enumerate(value)
        for name, item in items:
            yield from leaves(item, f"{path}\\{name}" if path else str(name))
    elif value is None:
        yield path, ""
    else:
        yield path, value if isinstance(value, str) else json.dumps(value)


def make_value(depth):
    kind = random.randrange(8 if depth < 6 else 6)
    if kind < 3:
        alphabet = 'ab "\\/{}[],:\n\t\r\u00e9\u4e2d\U0001f600u0'
        return "".join(random.choices(alphabet, k=random.randrange(12)))
    if kind < 6:
        return random.choice([None, True, False, random.randrange(-10**9, 10**9), random.random() * 1e-9])
    items = [make_value(depth + 1) for _ in range(random.randrange(5))]
    return items if kind == 6 else {f"gr\u00f6\u00dfe-{number}": item for number, item in enumerate(items)}


random.seed(1)
for number in range(2000):
    text = json.dumps({"a": make_value(0), "b": make_value(0)}, ensure_ascii=number % 2 == 0, indent=number % 3 or None)
    print(text.encode("utf-8").hex())
    for path, value in leaves(json.loads(text)):
        print(path, value.encode("utf-8").hex(), sep="|")
    print()
