"""Reads the XML text that is its argument and prints it as ElementTree writes it."""
import sys
import xml.etree.ElementTree as ET

print(ET.tostring(ET.fromstring(sys.argv[1]), encoding="unicode"), end="")
