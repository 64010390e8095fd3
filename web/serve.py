#!/usr/bin/python3
"""Serves the page in build/page/ at home, and shows where."""
import functools, http.server, json, pathlib, re, socket, socketserver, subprocess, sys

Port = 2600                                               # browsers keep what a player saved for this address and port only
page = pathlib.Path(__file__).resolve().parent.parent / "build/page"


class Handler(http.server.SimpleHTTPRequestHandler):
    """Gives out the files of the page, and nothing else."""
    protocol_version = "HTTP/1.1"                         # one connection serves many files

    def send_response(self, code, message=None):
        super().send_response(code, message)
        named_by_content = code in (200, 206) and self.path.endswith(".bin")
        self.send_header("Cache-Control", "max-age=31536000, immutable" if named_by_content else "no-cache")   # no-cache: ask whether it changed

    def send_head(self):
        """Whoever lost the connection asks only for the rest of a file."""
        file, rest = pathlib.Path(self.translate_path(self.path)), re.fullmatch(r"bytes=(\d+)-", self.headers.get("Range", ""))
        if not rest or not file.is_file(): return super().send_head()
        begin, size = int(rest[1]), file.stat().st_size
        if begin >= size: return self.send_error(416)
        self.send_response(206)
        for name, value in {"Content-Type": self.guess_type(file), "Content-Length": size - begin, "Content-Range": f"bytes {begin}-{size - 1}/{size}"}.items(): self.send_header(name, value)
        self.end_headers()
        source = file.open("rb")
        source.seek(begin)
        return source

    def list_directory(self, _): self.send_error(404)
    def log_message(self, *_): pass


class Server(http.server.ThreadingHTTPServer):
    address_family = socket.AF_INET6 if socket.has_dualstack_ipv6() else socket.AF_INET

    def __init__(self, port, handler=Handler): super().__init__(("", port), functools.partial(handler, directory=page))
    def server_bind(self):
        if self.address_family == socket.AF_INET6: self.socket.setsockopt(socket.IPPROTO_IPV6, socket.IPV6_V6ONLY, 0)
        socketserver.TCPServer.server_bind(self)          # the usual one also asks for this computer's name, which may take long
    def handle_error(self, *_): pass                      # a phone that went away


def is_real(interface):
    """A VPN, a container or a virtual machine has one without a device, which no phone can reach."""
    folder = pathlib.Path("/sys/class/net") / interface
    return (folder / "device").exists() or any(is_real(below.name[6:]) for below in folder.glob("lower_*"))


def addresses():
    """Of this computer, in the networks at home."""
    for version, form in ("-4", "{}"), ("-6", "[{}]"):
        links = json.loads(subprocess.check_output(["ip", "-json", version, "address", "show", "up", "scope", "global"]))
        found = [(link["ifname"], form.format(address["local"])) for link in links if link for address in link["addr_info"] if address]
        found = [each for each in found if is_real(each[0])] or found
        if found: return [address for _, address in found]
    return []


if __name__ == "__main__":
    try: server = Server(Port)
    except OSError as fault: sys.exit(f"Port {Port} can't be used: {fault.strerror}. Is ./phone running already?")
    pages = [f"http://{address}:{Port}" for address in addresses()]
    if not pages: sys.exit("This computer is in no network. Connect it to the phone's, and call ./phone again.")
    subprocess.run(["qrencode", "-t", "ANSIUTF8", pages[0]], check=True)
    others = f" If it finds nothing there, try {' or '.join(pages[1:])}." if pages[1:] else ""
    print(f"Open {pages[0]} on a phone in the same network.{others} Ctrl+C ends it.", flush=True)
    try: server.serve_forever()
    except KeyboardInterrupt: print()
