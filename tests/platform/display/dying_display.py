"""A display that answers as another one does, and dies after some bytes: dying_display.py OTHER SOCKET BYTES.

With a plus, the bytes count from the end of its introduction, whose length differs from server to server.
"""

import os
import socket
import sys
import threading


def pass_on(source, target, count):
    while count > 0 and (data := source.recv(min(count, 4096))):
        target.sendall(data)
        count -= len(data)
    for end in (source, target):
        end.shutdown(socket.SHUT_RDWR)


listener = socket.socket(socket.AF_UNIX)
listener.bind(sys.argv[2] + ".new")
listener.listen()
os.rename(sys.argv[2] + ".new", sys.argv[2])  # whoever sees it can connect
program, _ = listener.accept()
server = socket.socket(socket.AF_UNIX)
server.connect("/tmp/.X11-unix/X" + sys.argv[1].lstrip(":"))
threading.Thread(target=pass_on, args=(program, server, 1 << 60), daemon=True).start()
if sys.argv[3].startswith("+"):
    head = server.recv(8, socket.MSG_WAITALL)
    program.sendall(head + server.recv(4 * int.from_bytes(head[6:], "little"), socket.MSG_WAITALL))
pass_on(server, program, int(sys.argv[3]))
