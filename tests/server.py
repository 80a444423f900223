"""Answers the tests on a free port, which it prints first. Ends with its standard input.

With a certificate and key in one file as the argument it speaks HTTPS.
"""
import email.policy
import gzip
import os
import ssl
import sys
import threading
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer

CONTENT = bytes((i * 7 + i // 251) % 256 for i in range(600000))


class Handler(BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    DATE = "Tue, 06 Jun 2023 07:08:09 GMT"

    def log_message(self, *arguments):
        pass

    def answer(self, status, headers, body=b""):
        self.send_response(status)
        for name, value in headers.items():
            self.send_header(name, value)
        if "Content-Length" not in headers:
            self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        if self.command != "HEAD":
            self.wfile.write(body)

    def wait_for_client(self):
        print("waiting", flush=True)
        self.connection.recv(1)
        self.close_connection = True

    def do_GET(self):
        sent = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        path, _, argument = self.path.strip("/").partition("/")
        getattr(self, "get_" + path)(argument, sent)

    do_HEAD = do_POST = do_PUT = do_GET

    def get_file(self, _, sent):
        headers = {"Content-Type": "audio/x-test", "Accept-Ranges": "bytes"}
        if "Range" not in self.headers:
            return self.answer(200, headers, CONTENT)
        start = int(self.headers["Range"].removeprefix("bytes=").removesuffix("-"))
        if start >= len(CONTENT):
            return self.answer(416, headers)
        headers["Content-Range"] = f"bytes {start}-{len(CONTENT) - 1}/{len(CONTENT)}"
        self.answer(206, headers, CONTENT[start:])

    # Goes on where it is asked to, but with another resource by now ("changed"), always at the start ("whole"), without
    # telling the length first ("silent..."; "silent/untold" no version either, "silent/busy" does not send the last byte
    # alone), or without that and without a date ("version...", which is the tag), or with both ("dated").
    def get_rest(self, kind, sent):
        if kind.startswith(("silent", "version")) and self.command == "HEAD":
            return self.answer(405, {})
        start = int(self.headers.get("Range", "bytes=0-")[6:-1])
        headers = {"Last-Modified": "Tue, 01 Jan 2036 00:00:00 GMT" if kind == "changed" else self.DATE}
        if kind.startswith("version"):
            headers = {"ETag": f'"{kind}"'}
        if kind == "dated":
            headers["ETag"] = '"dated"'
        if kind == "silent/untold":
            headers = {}
        if kind == "silent/busy" and start == len(CONTENT) - 1:
            return self.answer(503, {})
        if start >= len(CONTENT):
            return self.answer(416, {"Content-Range": f"bytes */{len(CONTENT)}"})  # many tell nothing else here
        start = 0 if kind == "whole" else start
        headers["Content-Range"] = f"bytes {start}-{len(CONTENT) - 1}/{len(CONTENT)}"
        self.answer(206 if "Range" in self.headers else 200, headers, CONTENT[start:])

    # Answers a range with a piece of what was asked for, as servers may. "unknown" does not tell the whole length,
    # "changed" has another resource after a while, "retagged" too but tells no dates, and "nothing" only empty pieces.
    def get_pieces(self, kind, sent):
        if "Range" not in self.headers:
            return self.answer(200, {"Accept-Ranges": "bytes", "Last-Modified": self.DATE}, CONTENT)
        start = int(self.headers["Range"][6:-1])
        if start >= len(CONTENT):
            return self.answer(416, {"Content-Range": f"bytes */{len(CONTENT)}"}, b"nothing is there")
        body = CONTENT[start : start + 100000]
        length = "*" if kind == "unknown" else len(CONTENT)
        headers = {"Content-Range": f"bytes {start}-{start + len(body) - 1}/{length}", "Last-Modified": self.DATE}
        if kind == "changed" and start > 200000:
            headers["Last-Modified"] = "Tue, 01 Jan 2036 00:00:00 GMT"
        if kind == "retagged":
            del headers["Last-Modified"]
            headers["ETag"] = '"2"' if start > 200000 else '"1"'
        self.answer(206, headers, b"" if kind == "nothing" and start > 200000 else body)

    def get_breaking(self, _, sent):  # promises everything, but the line does not hold
        start = int(self.headers.get("Range", "bytes=0-")[6:-1])
        headers = {"Accept-Ranges": "bytes", "Content-Length": str(len(CONTENT) - start)}
        headers["Content-Range"] = f"bytes {start}-{len(CONTENT) - 1}/{len(CONTENT)}"
        self.answer(206 if start else 200, headers, CONTENT[start : start + 100000])
        self.close_connection = True

    # Does what another user may do in a folder that is open to him: the file that is being made there becomes a link.
    def get_thief(self, path, sent):
        os.rename("/" + path, "/" + path + ".stolen")
        os.symlink("private", "/" + path)
        self.answer(200, {"Last-Modified": self.DATE}, CONTENT)

    def get_whole(self, _, sent):
        self.answer(200, {}, CONTENT)

    def get_status(self, status, sent):
        self.answer(int(status), {}, b"" if status == "304" else b"status " + status.encode())

    def get_echo(self, _, sent):
        lines = [self.command + " " + self.path] + [f"{k}: {v}" for k, v in self.headers.items()]
        self.answer(200, {"Content-Encoding": "odd"}, "\n".join(lines).encode() + b"\n\n" + sent)

    def get_form(self, _, sent):
        head = ("Content-Type: " + self.headers["Content-Type"] + "\r\n\r\n").encode()
        parts = email.message_from_bytes(head + sent, policy=email.policy.HTTP).get_payload()
        rows = [[part.get_param("name", header="content-disposition"), part.get_filename(),
                 part.get_payload(decode=True).decode()] for part in parts]
        self.answer(200, {}, "".join(f"{row}\n" for row in rows).encode())

    def get_redirect(self, argument, sent):
        status, target = argument.split("/", 1)
        self.answer(int(status), {"Location": target if "://" in target else "/" + target}, b"ignore me")

    def get_chunked(self, _, sent):
        self.send_response(200)
        self.send_header("Transfer-Encoding", "chunked")
        self.end_headers()
        self.wfile.write(b"5\r\nfirst\r\n6\r\nsecond\r\n0\r\nX-Trailer: 1\r\n\r\n")

    def get_cutchunked(self, _, sent):
        self.send_response(200)
        self.send_header("Transfer-Encoding", "chunked")
        self.end_headers()
        self.wfile.write(b"5\r\nfirst\r\n6\r\nsec")
        self.close_connection = True

    def get_gzip(self, bytes_to_send, sent):
        if "gzip" in self.headers.get("Accept-Encoding", ""):
            return self.get_packed(bytes_to_send, sent)
        self.answer(200, {}, CONTENT[: int(bytes_to_send or len(CONTENT))])

    def get_packednothing(self, _, sent):
        self.answer(200, {"Content-Encoding": "gzip"}, gzip.compress(b""))

    def get_packed(self, bytes_to_send, sent):  # compressed, whatever is asked for
        body = gzip.compress(CONTENT)
        start = int(self.headers.get("Range", "bytes=0-")[6:-1])
        headers = {"Content-Encoding": "gzip", "Last-Modified": self.DATE}
        self.answer(206 if start else 200, headers, body[start : int(bytes_to_send or len(body))])

    def get_dated(self, _, sent):  # knows only its own date
        print(self.headers["If-Modified-Since"], flush=True)
        same = self.headers["If-Modified-Since"] == self.DATE
        self.answer(304 if same else 200, {"Last-Modified": self.DATE}, b"" if same else CONTENT)

    def get_cut(self, length, sent):
        self.answer(200, {"Content-Length": length or "1000"}, CONTENT[:500])
        self.close_connection = True

    def get_silent(self, _, sent):
        self.wait_for_client()

    def get_stall(self, _, sent):
        self.answer(200, {"Content-Length": "1000"}, CONTENT[:500])
        self.wait_for_client()


ThreadingHTTPServer.handle_error = lambda *arguments: None  # clients that go away are part of the tests
server = ThreadingHTTPServer(("127.0.0.1", 0), Handler)
if len(sys.argv) > 1:
    context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
    context.load_cert_chain(sys.argv[1])
    server.socket = context.wrap_socket(server.socket, server_side=True)
threading.Thread(target=server.serve_forever, daemon=True).start()
print(server.server_port, flush=True)
sys.stdin.read()
os._exit(0)
