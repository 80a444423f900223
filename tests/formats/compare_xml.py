"""Reads pairs of an XML text and the tree that we see in it, each ended by a zero byte, and fails at the first text in
which ElementTree sees another tree. White space is left out: parsers change it in different ways."""
import sys
import xml.etree.ElementTree as ET


def describe(element, depth=0):
    attributes = ",".join(f"{name}={value}" for name, value in element.attrib.items())
    data = "" if len(element) else element.text or ""
    yield f"{depth}|{element.tag}|{attributes}|{data}|"
    for child in element:
        yield from describe(child, depth + 1)


parts = sys.stdin.buffer.read().decode("utf-8").split("\0")
for text, expected in zip(parts[::2], parts[1::2]):
    found = "".join("".join(describe(ET.fromstring(text))).split())
    if found != expected:
        sys.exit(f"{text}\nholds {found}\nnot   {expected}")
