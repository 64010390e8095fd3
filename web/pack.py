#!/usr/bin/python3
"""Arranges the page in build/page/, for any web server. What the game needs is packed here and unpacked in the page. A packed
file is named by its content, so that browsers may keep it and never mix two versions; index.html lists them."""
import hashlib, itertools, json, pathlib, re, subprocess, sys

root = pathlib.Path(__file__).resolve().parent.parent
web, build, page = root / "web", root / "build", root / "build/page"
Large = 100_000                                           # such a file is packed alone: who has the last version fetches only what changed
Order = (                                                 # pictures and sounds, by what needs them first
    ("start", "baked/art", "city1 ground-body"),          # the first picture
    ("season", "baked/art", "season-*"),                  # what it shows on some days of the year
    ("lesson", "baked/art", "courier1 pets1 ui1 items1 effects1 tutorial1 decorations1 ground-top"),
    ("effects", "packed/sound", "appear countdown go click switch jump double-jump land slide dash coin crate crate-rattle bounce hit star star-last"),
    ("music", "baked/sound", "run-music"),                # also of the first lesson
    ("music", "baked/sound", "menu-music"),
    ("effects", "packed/sound", "*"),
    ("rest", "baked/art", "*"),
    ("music", "baked/sound", "street-music vault-* heist-music *"),   # as the levels need it
)
docs = pathlib.Path("/usr/share/doc")                     # of the Debian that holds the compiler: see toolchain.sh
Licences = {                                              # of what others made and the page contains: each library that is linked belongs here
    "Emscripten, with musl, libc++ and compiler-rt": docs / "emscripten/copyright",
    "SDL2": docs / "libsdl2-dev/copyright",
    "FreeType": docs / "libfreetype-dev/copyright",
    "LZ4": docs / "liblz4-dev/copyright",
    "Box2D": docs / "libbox2d-dev/copyright",
    "nlohmann-json": docs / "nlohmann-json3-dev/copyright",
    "fast_float": docs / "libfast-float-dev/copyright",
    "stb": docs / "libstb-dev/copyright",
    "Fonts": root / "assets/fonts/LICENSE",
    "Apache License 2.0, which some of these name": pathlib.Path("/usr/share/common-licenses/Apache-2.0"),
}


def files():
    """Yields when the page needs a file, its name in the game, and the file. What is needed first comes first."""
    yield "program", "program.js", build / "web/web/bitsprint.js"
    yield "program", "program.wasm", build / "web/web/bitsprint.wasm"
    for file in sorted((root / "assets").rglob("*")):
        if file.suffix in (".txt", ".glsl", ".ttf"): yield "start", f"/{file.relative_to(root)}", file
    yield "start", "/baked/art/index", build / "baked/art/index"
    taken = set()
    for when, folder, names in Order:
        for name in names.split():
            found = [file for kind in ("page", "ogg") for file in sorted((build / folder).glob(f"{name}.{kind}")) if file not in taken]
            if not found: sys.exit(f"pack.py: there is no {name} in {folder}")
            taken.update(found)
            for file in found: yield when, f"/baked/{file.parent.name}/{file.name}", file


def pieces():
    """Yields how the page is to fetch them: large files alone, small ones together."""
    for when, group in itertools.groupby(files(), lambda file: file[0]):
        small = {}
        for _, name, file in group:
            if file.stat().st_size > Large or when == "program": yield pack(when, {name: file})
            else: small[name] = file
        if small: yield pack(when, small)


def pack(when, parts):
    """Packs files into one. The page parts them again by their sizes."""
    contents = {name: file.read_bytes() for name, file in parts.items()}
    whole = b"".join(contents.values())
    packed = page / f"{hashlib.sha256(whole).hexdigest()[:16]}.bin"
    if not packed.exists(): write(packed, subprocess.run(["libdeflate-gzip", "-12"], input=whole, stdout=subprocess.PIPE, check=True).stdout)
    return {"when": when, "file": packed.name, "size": packed.stat().st_size, "holds": {name: len(content) for name, content in contents.items()}}


def licences():
    yield "Bitsprint contains work of others, under the licences below. They also list files that are no part of the game, such as tests.\n"
    yield "Portions of this software are based on the work of the FreeType Team.\n"
    for name, file in Licences.items():
        if not file.exists(): sys.exit(f"pack.py: the licence text of {name} is missing: {file}")
        text = re.sub(r"\AFormat:.+?\n\n", "", file.read_text(), flags=re.DOTALL)   # where Debian got the source from
        yield f"\n\n======== {name} ========\n\n{text.strip()}\n"


def write(file, content):
    """A server may read it at any moment, so it is never there in part."""
    new = file.with_suffix(".new")
    new.write_bytes(content)
    new.replace(file)


page.mkdir(exist_ok=True)
write(page / "licences.txt", "".join(licences()).encode("utf-8-sig"))   # marked as UTF-8, as servers don't say so
needed = list(pieces())
html = (web / "index.html").read_text()
html = re.sub(r'<script src="(.+?)"></script>', lambda script: f"<script>\n{(web / script[1]).read_text()}</script>", html)
html = html.replace("[/* pieces */]", json.dumps(needed))
index = page / "index.html"
last = index.read_text() if index.exists() else ""
if html != last:
    write(index, html.encode())
    for file in page.glob("*.bin"):
        if file.name not in html and file.name not in last: file.unlink()   # a page that is still open may fetch those of the last version
for name in "manifest.webmanifest", "worker.js": write(page / name, (web / name).read_bytes())
write(page / "icon.png", (build / "drawn/icon/icon@1.png").read_bytes())
