"""What a phone does to the game. test.py runs these, too."""
import functools, http.server, pathlib, shutil, tempfile, threading, time
import serve
from __main__ import browser, open_game, server, wait


def js(code): return browser.execute_script("return " + code)
def send(command, **values): return browser.execute_cdp_cmd(command, values)


def brightness():
    """Of the game's picture, from 0 to 255: about 55 in a run, and 25 behind the pause menu."""
    return browser.execute_async_script("""requestAnimationFrame(() => {
        const small = new OffscreenCanvas(64, 30).getContext('2d');
        small.drawImage(canvas, 0, 0, 64, 30);
        const colors = small.getImageData(0, 0, 64, 30).data.filter((_, i) => i % 4 < 3);
        arguments[0](colors.reduce((sum, color) => sum + color, 0) / colors.length);
    })""")


def tap(x, y):
    send("Input.dispatchTouchEvent", type="touchStart", touchPoints=[{"x": x, "y": y}])
    send("Input.dispatchTouchEvent", type="touchEnd", touchPoints=[])


def begin_lesson():
    """As a new player."""
    browser.get("about:blank")                            # the page saves as it is left
    send("Storage.clearDataForOrigin", origin=f"http://computer:{server.server_port}", storageTypes="local_storage")
    open_game("computer")
    wait("the run", lambda: brightness() > 45)


def wait_for_pause(meanwhile=lambda: time.sleep(0.2)): wait("the pause menu", lambda: 15 < brightness() < 28, meanwhile)


def test_put_aside():
    """A call, the lock screen, another app: all is saved at once, and the run is paused."""
    begin_lesson()
    tap(320, 150)
    wait("sound", lambda: js("sound.state") == "running")
    first = browser.current_window_handle
    browser.switch_to.new_window("tab")
    browser.get(f"http://computer:{server.server_port}/manifest.webmanifest")
    wait("all being saved", lambda: js("localStorage['bitsprint/player']").endswith("."))
    browser.close()
    browser.switch_to.window(first)
    wait_for_pause()
    wait("sound after the pause", lambda: js("sound.state") == "running")


def test_upright():
    """Held upright, the phone shows the game lying on its side, and touches are turned with it."""
    send("Emulation.setDeviceMetricsOverride", width=300, height=640, deviceScaleFactor=1, mobile=True)
    send("Emulation.setTouchEmulationEnabled", enabled=True)
    try:
        begin_lesson()
        assert js("[canvas.width, canvas.height]") == [640, 300]
        wait_for_pause(lambda: tap(280, 620))             # the pause button, in the upper right corner of the game
    finally: send("Emulation.clearDeviceMetricsOverride")


def test_lost_graphics():
    begin_lesson()
    js("(window.loss = graphics.getExtension('WEBGL_lose_context')).loseContext()")
    wait("the page noticing it", lambda: js("graphics.isContextLost()"))
    js("loss.restoreContext()")
    wait_for_pause()


def test_second_tab():
    """The newest one plays, and the other never saves again."""
    begin_lesson()
    first = browser.current_window_handle
    browser.switch_to.new_window("tab")
    open_game("computer")
    browser.switch_to.window(first)
    wait("the first one stopping", lambda: js("document.body.className") == "elsewhere")
    saved = js("JSON.stringify(localStorage)")
    js("[Module._PutAside(false), Module._PutAside(true)]")
    assert js("JSON.stringify(localStorage)") == saved, "the first one has saved again"
    tap(320, 150)
    wait("the first one playing again", lambda: js("document.body.className") == "started")


def test_saved_data():
    """Without room, the old text stays, and the new one follows later. A damaged text is set aside."""
    begin_lesson()
    js("""[localStorage['bitsprint/preferences.json'] = 'old', (() => {
        for (let text = 'x'.repeat(1 << 22), i = 0; text; i++) try { localStorage['full' + i] = text; } catch { text = text.slice(text.length / 2 + 1); }
    })()]""")
    js("Module._PutAside(true)")
    assert js("localStorage['bitsprint/preferences.json']") == "old"
    js("Object.keys(localStorage).filter(key => key.startsWith('full')).forEach(key => localStorage.removeItem(key))")
    js("Module._PutAside(false)")
    wait("the text being saved", lambda: js("localStorage['bitsprint/preferences.json']") != "old")

    js("[Module._PutAside(true), localStorage['bitsprint/settings.json'] = '{']")
    open_game("computer")
    wait("the damaged text being set aside", lambda: js("localStorage['bitsprint/settings.json.damaged']") == "{")


def test_new_version():
    """The page starts without the net. A new version comes while the old one is played, and starts the next time."""
    with tempfile.TemporaryDirectory() as folder:
        shutil.copytree(serve.page, folder, dirs_exist_ok=True)
        site = http.server.ThreadingHTTPServer(("127.0.0.1", 0), functools.partial(serve.Handler, directory=folder))
        threading.Thread(target=site.serve_forever, daemon=True).start()

        def version():
            browser.get(f"http://localhost:{site.server_port}")
            wait("the first picture", lambda: js("document.body.className") == "started")
            return js("document.documentElement.dataset.version")

        def is_kept(file): return browser.execute_async_script("caches.match(arguments[0]).then(arguments[1])", file)

        version()
        wait("the page being kept", lambda: is_kept("./"))
        index, late = pathlib.Path(folder, "index.html"), sorted(pathlib.Path(folder).glob("*.bin"))[0]
        late.rename(late.with_name("0123456789abcdef.bin"))
        index.write_text(index.read_text().replace(late.name, "0123456789abcdef.bin").replace("<html", "<html data-version=2"))
        assert version() is None, "the new version was mixed with the old one"
        wait("the new version", lambda: is_kept("0123456789abcdef.bin"))
        site.shutdown()
        site.server_close()
        assert version() == "2"
