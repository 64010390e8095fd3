#!/usr/bin/python3
"""Plays the page in build/page/ by touch, in Chromium at a phone's size and without a display. Ends with "N passed, N failed"."""
import base64, contextlib, functools, http.server, itertools, json, os, pathlib, re, shutil, signal, sys, tempfile, threading, time
import serve
from selenium import webdriver
from selenium.webdriver.chrome.service import Service
from selenium.webdriver.common.actions.action_builder import ActionBuilder
from selenium.webdriver.common.actions.pointer_input import PointerInput

Patience = 300                                            # seconds for each thing: a busy machine draws few pictures in one
Width, Height = 740, 360


# ---- the phone ----

def start_browser():
    options = webdriver.ChromeOptions()
    options.add_argument("headless=new")
    options.add_argument("enable-unsafe-swiftshader")     # paints without a graphics card
    options.add_argument("host-resolver-rules=MAP computer 127.0.0.1")
    options.add_argument(f"user-data-dir={kept.name}")
    if os.getuid() == 0: options.add_argument("no-sandbox")
    options.add_experimental_option("mobileEmulation", {"deviceMetrics": {"width": Width, "height": Height, "pixelRatio": 1, "touch": True}})
    options.set_capability("goog:loggingPrefs", {"browser": "ALL"})
    return webdriver.Chrome(options=options, service=Service(shutil.which("chromedriver")))   # newer ones don't look for it themselves


def wait(what, done, meanwhile=lambda: time.sleep(0.2)):
    end = time.monotonic() + Patience
    while not done():
        assert time.monotonic() < end, f"{what}: not within {Patience} seconds"
        meanwhile()


def swipe(x, y):
    finger = ActionBuilder(browser, mouse=PointerInput("touch", "finger"), duration=80)
    finger.pointer_action.move_to_location(300, 180).pointer_down().move_to_location(300 + x, 180 + y).pointer_up()
    finger.perform()
    time.sleep(0.3)


def play():
    for way in ((0, -90), (90, 0), (0, 90)): swipe(*way)


def touch(what, *at):
    """Start, Move, End or Cancel: the last two without a place."""
    browser.execute_cdp_cmd("Input.dispatchTouchEvent", {"type": f"touch{what}", "touchPoints": [{"x": x, "y": y} for x, y in at]})


def tap(x, y):
    touch("Start", (x, y))
    touch("End")


# ---- the page ----

def js(code): return browser.execute_script("return " + code)


def message():
    """What stands in place of the game."""
    return js("(cover => cover?.checkVisibility() ? cover.innerText.trim() : '')(document.getElementById('cover'))")


def wait_for_game(): wait("the first picture", lambda: js("document.body.className") == "started")


def open_page(address):
    browser.get(address)
    wait_for_game()


@contextlib.contextmanager
def browser_with(code):
    """The code runs before the scripts of each page that is opened meanwhile."""
    script = browser.execute_cdp_cmd("Page.addScriptToEvaluateOnNewDocument", {"source": code})
    yield
    browser.execute_cdp_cmd("Page.removeScriptToEvaluateOnNewDocument", script)


@functools.cache
def profile_key():
    settings = pathlib.Path(__file__).parent.parent / "build/web/CMakeCache.txt"
    return re.search("^PROFILE_KEY:.*=(.*)$", settings.read_text(), re.M)[1].encode()


def profile():
    """What the player has, as the game saved it: scrambled."""
    saved = json.loads(js("localStorage['bitsprint/preferences.json']") or "{}")
    scrambled = base64.b64decode(saved.get("PlayerData", ""))
    return json.loads(bytes(a ^ b for a, b in zip(scrambled, itertools.cycle(profile_key()))) or "{}")


def put_aside(): browser.minimize_window()
def come_back(): browser.set_window_size(Width, Height)


def wait_for_saving(meanwhile=lambda: time.sleep(0.2)):
    js("localStorage['bitsprint/preferences.json'] += ' '")     # the game writes none at the end
    wait("saving", lambda: not js("localStorage['bitsprint/preferences.json']").endswith(" "), meanwhile)


def start_after_kill(kept, meanwhile=""):
    """Only these texts had reached the disk."""
    js(f"void [isOver = true, localStorage.clear(), Object.assign(localStorage, {json.dumps(kept)}), {meanwhile}]")
    open_page(home)


def check_copy(kept=None):
    """What was saved last survives, though only the texts before it had reached the disk."""
    kept, mark = kept or js("({...localStorage})"), str(time.monotonic())
    js(f"void [localStorage['bitsprint/mark'] = '{mark}', Copy()]")
    wait("the copy", lambda: mark == browser.execute_async_script("copies.transaction('copies').objectStore('copies').get('newest').onsuccess = e => arguments[0](e.target.result['bitsprint/mark'])"))
    start_after_kill(kept)
    assert js("localStorage['bitsprint/mark']") == mark, "what was saved last is lost"


def hide_for_a_moment():                                  # it saves then, once it has read all
    put_aside()
    time.sleep(1)
    come_back()
    time.sleep(1)


def brightness():
    """Of the game's picture, from 0 to 255: about 57 in a run, and 27 behind the pause menu."""
    return browser.execute_async_script("""requestAnimationFrame(() => {
        const small = new OffscreenCanvas(64, 30).getContext('2d');
        small.drawImage(canvas, 0, 0, 64, 30);
        const colors = small.getImageData(0, 0, 64, 30).data.filter((_, i) => i % 4 < 3);
        arguments[0](colors.reduce((sum, color) => sum + color, 0) / colors.length);
    })""")


def begin_lesson():
    """As a new player."""
    js("void [isOver = true, localStorage.clear(), copies?.close(), indexedDB.deleteDatabase('bitsprint')]")   # the page would save once more as it closes
    open_page(home)
    wait("the run", lambda: brightness() > 45)


def is_paused(): return 15 < brightness() < 30
def wait_for_pause(meanwhile=lambda: time.sleep(0.2)): wait("the pause menu", is_paused, meanwhile)


EndRun = 370, 296                                         # a button of the pause menu


def quick_touch(end):
    """JavaScript that touches it within one frame, as on a weak phone."""
    return """['touchstart', '%s'].forEach(type => canvas.dispatchEvent(new TouchEvent(type, {bubbles: true, cancelable: true,
        changedTouches: [new Touch({identifier: 9, target: canvas, clientX: %d, clientY: %d})]})))""" % (end, *EndRun)


def cover_game():
    """A message or the list of notifications does: the run pauses."""
    js("void dispatchEvent(new Event('blur'))")
    wait_for_pause()


def check_pause(what):
    time.sleep(1)
    assert is_paused(), f"{what} has closed the pause menu"


@contextlib.contextmanager
def site(handler, folder):
    """Yields its address."""
    server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), functools.partial(handler, directory=folder))
    server.handle_error = lambda *_: None                 # a page that no longer waits for an answer
    threading.Thread(target=server.serve_forever, daemon=True).start()
    yield f"http://localhost:{server.server_port}"        # where browsers allow as much as over https
    server.shutdown()
    server.server_close()


# ---- what is tested, in this order ----

def first_start():
    """Also where a foreign script fails, such as one of the app that shows the page."""
    with browser_with("""const fail = setInterval(() => {
        if (document.body?.className == 'started') clearInterval(fail);
        Promise.reject(Error('foreign'));
        throw Error('foreign');
    }, 50);"""):
        open_page(home)
    assert len(browser.get_screenshot_as_png()) > 50_000, "the picture is nearly empty"


def first_lesson():
    wait("what the lesson pays at its end", lambda: profile().get("coins", 0) > 0, play)
    assert "tutorial_level" in profile()["completedTutorials"], "it would come again"
    missed = [entry["message"] for entry in browser.get_log("browser") if "is drawn before it has come" in entry["message"] and "season" not in entry["message"]]
    assert not missed, f"pack.py sends pictures of the lesson too late: {missed}"
    lesson_is_over.set()


def licences():
    chapters = browser.execute_async_script("fetch('licences.txt').then(answer => answer.text()).then(arguments[0])").split("\n======== ")
    for library, words in (
        ("Emscripten", "The Emscripten Authors"), ("Emscripten", "Rich Felker"), ("Emscripten", "LLVM Exceptions"),
        ("SDL2", "Sam Lantinga"), ("FreeType", "The FreeType Project LICENSE"), ("LZ4", "Yann Collet"), ("Box2D", "Erin Catto"), ("nlohmann-json", "Niels Lohmann"),
        ("fast_float", "Daniel Lemire"), ("stb", "Sean Barrett"), ("Fonts", "SIL OPEN FONT LICENSE"), ("Apache License", "TERMS AND CONDITIONS"),
    ):
        assert any(chapter.startswith(library) and words in chapter for chapter in chapters), f"licences.txt lacks the text of {library}"


def killed_browser():
    """Phones do that to save memory, and by empty batteries."""
    global browser
    earned = profile()["coins"]
    os.kill(browser.capabilities["goog:processID"], signal.SIGKILL)
    browser.quit()
    browser = start_browser()
    open_page(home)
    wait_for_saving(hide_for_a_moment)
    assert profile()["coins"] >= earned, f"{earned} coins became {profile()['coins']}"


def aside_and_back():
    """A phone may end a hidden page at any time, so the game saves at once. The run stays paused until the player resumes it."""
    begin_lesson()
    tap(300, 180)
    wait("sound", lambda: js("sound.state") == "running")
    wait_for_saving(put_aside)
    wait("silence", lambda: js("sound.state") == "suspended")
    come_back()
    wait_for_pause()
    wait("sound after the pause", lambda: js("sound.state") == "running")
    tap(20, 340)
    wait("full screen", lambda: js("!!document.fullscreenElement"))
    js("void document.addEventListener('visibilitychange', () => { for (const end = performance.now() + 1500; performance.now() < end;); })")   # a weak phone
    page = browser.current_window_handle                  # the browser leaves full screen for another tab, and says so afterwards
    browser.switch_to.new_window("tab")
    browser.close()
    browser.switch_to.window(page)
    wait("the end of full screen", lambda: not js("document.fullscreenElement"))
    check_pause("coming back")


def taken_fingers():
    """A thumb that rests while the pause menu opens presses nothing, nor does a finger that the system takes over for a gesture of its own."""
    begin_lesson()
    touch("Start", EndRun)
    cover_game()
    touch("Move", (371, 297))
    touch("End")
    check_pause("a resting thumb")
    js(f"void {quick_touch('touchcancel')}")
    check_pause("a finger that was taken over")


def fast_display():
    """Each picture stays for the same number of its refreshes. Its time is simulated, so a busy machine makes no difference."""
    with browser_with("""let refresh = 0, real;
        const ask = requestAnimationFrame.bind(window), draw = WebGL2RenderingContext.prototype.drawElements;
        requestAnimationFrame = then => ask(now => {
            if (now != real) [real, refresh] = [now, refresh + 1];
            then(refresh * 1000 / 165);
        });
        window.pictures = [];
        WebGL2RenderingContext.prototype.drawElements = function(...all) {
            if (pictures.at(-1) != refresh) pictures.push(refresh);
            draw.apply(this, all);
        };"""):
        begin_lesson()
    lengths = js("pictures.slice(-40).map((at, i, all) => all[i + 1] - at).slice(0, -1)")
    assert len(set(lengths)) == 1 < lengths[0], f"pictures are as long as so many refreshes: {lengths}"


def held_upright():
    """On a phone, the game lies on its side, and touches are turned with it. In half a tablet it stands upright."""
    def hold(width, height, picture):
        browser.execute_cdp_cmd("Emulation.setDeviceMetricsOverride", {"width": width, "height": height, "deviceScaleFactor": 1, "mobile": True})
        wait("the picture's shape", lambda: js("[innerWidth, innerHeight, canvas.width, canvas.height]") == [width, height, *picture])
    begin_lesson()
    hold(Height, Width, (Width, Height))
    wait_for_pause(lambda: tap(Height - 24, Width - 24))  # the button in the upper right corner of the game
    hold(590, 746, (590, 746))
    hold(Width, Height, (Width, Height))


def lost_graphics():
    """What is touched on the black picture has no effect."""
    begin_lesson()
    cover_game()
    js("(window.loss = graphics.getExtension('WEBGL_lose_context')).loseContext()")
    wait("the page noticing it", lambda: js("graphics.isContextLost()"))
    time.sleep(0.5)
    tap(*EndRun)
    js(f"""void canvas.addEventListener('webglcontextrestored', () => {{
        const touch = () => {quick_touch('touchend')};
        touch();                                          // before the first picture, and while it is drawn
        requestAnimationFrame(touch);
    }})""")
    js("loss.restoreContext()")
    wait("the picture", lambda: brightness() > 15)
    check_pause("a touch without a picture")


def lost_graphics_at_once():
    """While the first shaders are being compiled."""
    with browser_with("""const compile = WebGL2RenderingContext.prototype.linkProgram, create = WebGL2RenderingContext.prototype.createProgram;
        WebGL2RenderingContext.prototype.createProgram = function() { return this.isContextLost() ? null : create.call(this); };   // as in Safari
        WebGL2RenderingContext.prototype.linkProgram = function(program) {
            compile.call(this, program);
            if (window.loss) return;
            window.loss = this.getExtension('WEBGL_lose_context');
            loss.loseContext();
            setTimeout(() => loss.restoreContext(), 1000);
        };"""):
        browser.get(home)
    wait("the loss", lambda: js("!!window.loss"))
    wait("the picture", lambda: js("document.body.className") == "started" and brightness() > 10)


def refused_graphics():
    with browser_with("HTMLCanvasElement.prototype.getContext = () => null"): browser.get(home)
    wait("the advice", lambda: "Close the browser completely" in message())


def call_on_an_iphone():
    """Afterwards sound seems to run, but its clock stands still: also when it was restarted, until there is a new one."""
    begin_lesson()
    tap(300, 180)
    wait("sound", lambda: js("sound.state == 'running' && sound.currentTime > 0"))
    js("void Object.defineProperty(window.broken = sound, 'currentTime', {value: 5})")
    wait("new sound", lambda: js("sound != broken && sound.state == 'running' && sound.currentTime > 0"), lambda: tap(300, 180))
    js("void [window.ear = new AnalyserNode(sound), speaker.connect(ear), window.heard = new Float32Array(ear.fftSize)]")
    wait("music", lambda: js("[ear.getFloatTimeDomainData(heard), heard.some(level => level)][1]"))


def second_tab():
    """The newest one plays, and the other never saves again."""
    first = browser.current_window_handle
    open_page(home)
    browser.switch_to.new_window("tab")
    open_page(home)
    browser.get(f"{home}/icon.png")                       # the newer one saves and leaves
    wait("the newer one saving", lambda: js("localStorage['bitsprint/player']").endswith("."))
    browser.close()
    browser.switch_to.window(first)
    wait("the first one stopping", lambda: message() == "Bitsprint goes on in another tab. Tap to play here.")
    saved = js("JSON.stringify(localStorage)")
    js("[Module._PutAside(false), Module._PutAside(true)]")
    assert js("JSON.stringify(localStorage)") == saved, "the first one has saved again"
    tap(300, 180)
    wait_for_game()
    js("localStorage['bitsprint/player'] = '0.123456789 1.'")   # as an older one that is busy may do
    hide_for_a_moment()
    assert js("localStorage['bitsprint/player'].startsWith(me)") and message() == "", "it has ended"


def broken_game():
    """It stops for good, as it must not save, and a tap starts it again."""
    js("dispatchEvent(new ErrorEvent('error', {error: new WebAssembly.RuntimeError}))")
    wait("the message", lambda: message() == "Tap to play again")
    time.sleep(1)
    assert message() == "Tap to play again", "it plays on"
    tap(300, 180)
    wait_for_game()
    js("graphics.drawElements = () => null.length")       # any other fault would freeze it
    wait("the message", lambda: message() == "Tap to play again")
    tap(300, 180)
    wait_for_game()


FillStorage = """(() => {
    for (let text = 'x'.repeat(1 << 22), i = 0; text; i++) try { localStorage['full' + i] = text; } catch { text = text.slice(text.length / 2 + 1); }
})()"""


def full_storage():
    """The old text stays, and the new one follows when there is room."""
    wait_for_saving(hide_for_a_moment)
    js(f"[localStorage['bitsprint/preferences.json'] = 'old', localStorage['bitsprint/preferences.json.previous'] = '', {FillStorage}]")
    js("Module._PutAside(true)")
    assert js("localStorage['bitsprint/preferences.json']") == "old"
    js("Object.keys(localStorage).filter(key => key.startsWith('full')).forEach(key => localStorage.removeItem(key))")
    js("Module._PutAside(false)")
    wait("saving when there is room", lambda: js("localStorage['bitsprint/preferences.json']") != "old")


Older = {"bitsprint/player": "0.123456789.", "bitsprint/next": "0.123456789"}   # what an older version left: it wrote no time


def killed_after_an_update():
    start_after_kill(Older)
    check_copy(Older)
    start_after_kill({"bitsprint/player": "0.987654321.", "bitsprint/mark": "newest"})
    assert js("localStorage['bitsprint/mark']") == "newest", "a copy replaced what the older version has saved since"


def full_storage_after_an_update():
    """The page can't write the time, either. There are copies again once there is room."""
    start_after_kill(Older, FillStorage)
    js("Copy()")
    start_after_kill(Older)
    check_copy()


def foreign_copy():
    """It keeps nobody out, and is replaced."""
    js("void copies.transaction('copies', 'readwrite').objectStore('copies').put({'bitsprint/player': 1}, 'newest')")
    start_after_kill({})
    check_copy()


def broken_connection():
    """The page says so, and what has arrived stays. A touch meanwhile ends nothing, also if sound can't start because of a call."""
    class Weak(serve.Handler):
        def copyfile(self, source, to):
            if self.path == "/" and not pages:
                pages.append(source.read(5000))
                to.write(pages[0])
                to.flush()
                time.sleep(1)                             # or the browser wouldn't show the part
                self.close_connection = True
                return
            self.close_connection = self.path.endswith(".bin")
            to.write(source.read(strength if self.close_connection else -1))
    pages = []                                            # the first one is cut off
    strength = 1000                                       # bytes until it breaks
    with site(Weak, serve.page) as address:
        with browser_with("""AudioContext.prototype.resume = () => Promise.reject(Error('interrupted'));
            Object.defineProperty(AudioContext.prototype, 'state', {value: 'suspended'});"""):
            browser.get(address)
        wait("the message", lambda: "No connection" in message())
        for _ in range(2): tap(300, 180)
        strength = 300_000
        wait_for_game()


def incomplete_page():
    """The server itself has only a part of it: the page waits for the rest, and doesn't start again and again."""
    class Counting(serve.Handler):
        def do_GET(self):
            if self.path == "/": asked.append(self.path)
            super().do_GET()
    asked = []
    with tempfile.TemporaryDirectory() as folder:
        shutil.copytree(serve.page, folder, dirs_exist_ok=True)
        index = pathlib.Path(folder, "index.html")
        whole = index.read_text()
        index.write_text(whole[:-1000])
        with site(Counting, folder) as address:
            browser.get(address)
            js("void (window.isFirst = true)")
            wait("the page asking twice", lambda: len(asked) > 2)
            time.sleep(1)
            assert js("window.isFirst"), "it started again"
            index.write_text(whole)
            wait_for_game()


def busy_server():
    """Each phone that waits for it asks only once in a while, or the server would never recover."""
    class Busy(serve.Handler):
        def do_GET(self):
            if not is_busy or not self.path.endswith(".bin"): return super().do_GET()
            refused.append(self.path)
            self.send_error(429 if len(refused) % 2 else 503)
    is_busy, refused = True, []
    with site(Busy, serve.page) as address:
        browser.get(address)
        wait("the message", lambda: "No connection" in message())
        time.sleep(5)
        assert len(refused) < 20, f"{len(refused)} requests in 5 seconds"
        is_busy = False
        wait_for_game()


def slow_proxy():
    """It reads each file whole before it passes it on: that takes 30 seconds, which last 3 here."""
    class Proxy(serve.Handler):
        def do_GET(self):
            if self.path.endswith(".bin"): time.sleep(3)
            super().do_GET()
    with site(Proxy, serve.page) as address:
        with browser_with("""const Plain = Blob;
            Blob = function(parts, kind) { return new Plain(['const wait = setTimeout; setTimeout = (then, time) => wait(then, time / 10);', ...parts], kind); };"""):
            browser.get(address)
        wait_for_game()


def slow_unpacking():
    """On a weak phone, files have arrived long before they are unpacked. The first lesson waits for that, too."""
    browser.get_log("browser")                            # what other pages said
    with browser_with("""const Plain = Blob;
        Blob = function(parts, kind) { return new Plain([`const post = postMessage;
            postMessage = (data, ...all) => data.content ? void setTimeout(post, 5000, data, ...all) : post(data, ...all);`, ...parts], kind); };"""):
        begin_lesson()
    missed = [entry["message"] for entry in browser.get_log("browser") if "ground-top.page is drawn before it has come" in entry["message"]]
    assert not missed, f"it has begun without its ground: {missed}"


def publish(folder):
    """A new version, which the page's class tells. Returns its only new file. The old one is gone."""
    index, new = pathlib.Path(folder, "index.html"), "0123456789abcdef.bin"
    old = re.search(r"\w{16}\.bin", index.read_text())[0]
    pathlib.Path(folder, old).rename(pathlib.Path(folder, new))
    index.write_text(index.read_text().replace(old, new).replace("<html", "<html class=new"))
    return new


def old_page():
    """The browser has kept it, but the server no longer has its files."""
    class Forgetful(serve.Handler):
        def send_header(self, name, value):
            super().send_header(name, value if name != "Cache-Control" else "no-store" if self.path.endswith(".bin") else "max-age=3600")
    with tempfile.TemporaryDirectory() as folder:
        shutil.copytree(serve.page, folder, dirs_exist_ok=True)
        with site(Forgetful, folder) as address:
            address = address.replace("localhost", "computer")   # where no worker keeps the page
            open_page(address)
            publish(folder)
            browser.get(f"{address}/icon.png")
            browser.get(address)
            wait("the new page", lambda: js("document.documentElement.className") == "new")
            wait_for_game()


def new_version():
    """It comes while the old one is played, and starts the next time, also without the net. What arrives damaged isn't kept."""
    class Careless(serve.Handler):
        def do_GET(self):
            if self.path != "/": return super().do_GET()
            self.send_response(302)
            self.send_header("Location", "/index.html")
            self.send_header("Content-Length", 0)
            self.end_headers()

        def copyfile(self, source, to):
            content = source.read()
            if self.path.endswith(new) and faults:
                content = bytes(len(content))
                faults.pop()
            to.write(content)
    new, faults = "none yet", []
    with tempfile.TemporaryDirectory() as folder:
        shutil.copytree(serve.page, folder, dirs_exist_ok=True)
        with site(Careless, folder) as address:
            def keep_half(file): browser.execute_async_script("""const [file, done] = arguments;
                caches.match(file).then(async answer => {
                    const whole = await answer.blob(), [name] = await caches.keys();
                    await (await caches.open(name)).put(file, new Response(whole.slice(0, whole.size / 2)));
                    done();
                });""", file)
            def wait_until_kept(file): wait(f"{file} being kept", lambda: browser.execute_async_script("caches.match(arguments[0]).then(arguments[1])", file))

            open_page(address)
            wait_until_kept("./")
            keep_half(js("pieces[0].file"))
            open_page(address)
            faults = [1, 2]
            new = publish(folder)
            open_page(address)
            wait("the damaged file", lambda: not faults)
            open_page(address)
            assert not js("document.documentElement.className"), "the new version was mixed with the old one"
            wait_until_kept(new)
        open_page(address)
        assert js("document.documentElement.className") == "new"


class SlowAtFirst(serve.Handler):
    """What the first lesson doesn't need comes after it."""
    def do_GET(self):
        if self.path[1:] in later: lesson_is_over.wait()
        super().do_GET()


later = re.findall(r'"when": "rest", "file": "(.+?)"', (serve.page / "index.html").read_text())
lesson_is_over = threading.Event()
server = serve.Server(0, SlowAtFirst)
threading.Thread(target=server.serve_forever, daemon=True).start()
home = f"http://computer:{server.server_address[1]}"      # like a phone at home, without https
kept = tempfile.TemporaryDirectory()                      # the browser's data
browser = start_browser()
passed = failed = 0
try:
    for test in first_start, first_lesson, licences, killed_browser, aside_and_back, taken_fingers, fast_display, held_upright, lost_graphics, lost_graphics_at_once, refused_graphics, call_on_an_iphone, second_tab, broken_game, full_storage, killed_after_an_update, full_storage_after_an_update, foreign_copy, broken_connection, incomplete_page, busy_server, slow_proxy, slow_unpacking, old_page, new_version:
        test()
        passed += 1
except Exception as fault:                                # the others need what this one does
    failed = 1
    picture = serve.page.parent / "phone-test.png"
    browser.get_screenshot_as_file(str(picture))
    print(f"{test.__name__}: {fault}\nThe page then: {picture}. What it said:", *[entry["message"] for entry in browser.get_log("browser")], sep="\n    ")
finally:
    browser.quit()
print(f"{passed} passed, {failed} failed")
sys.exit(failed)
