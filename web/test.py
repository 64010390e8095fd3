#!/usr/bin/python3
"""Plays the page in build/page/ by touch, in Chromium at a phone's size and without a display. Ends with "N passed, N failed"."""
import base64, itertools, json, os, sys, threading, time
import serve
from selenium import webdriver
from selenium.webdriver.common.actions.action_builder import ActionBuilder
from selenium.webdriver.common.actions.pointer_input import PointerInput

Patience = 600                                            # seconds for each thing: a busy machine draws few pictures in one
Width, Height = 740, 360


# ---- the phone ----

def start_browser():
    options = webdriver.ChromeOptions()
    options.add_argument("headless=new")
    options.add_argument("enable-unsafe-swiftshader")     # paints without a graphics card
    options.add_argument("host-resolver-rules=MAP computer 127.0.0.1")
    if os.getuid() == 0: options.add_argument("no-sandbox")
    options.add_experimental_option("mobileEmulation", {"deviceMetrics": {"width": Width, "height": Height, "pixelRatio": 1, "touch": True}})
    options.set_capability("goog:loggingPrefs", {"browser": "ALL"})
    return webdriver.Chrome(options=options)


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


# ---- the page ----

def is_started(): return browser.execute_script("return document.body.className == 'started'")


def open_page(host):
    browser.get(f"http://{host}:{server.server_address[1]}")
    wait("the first picture", is_started)


def profile():
    """What the player has, as the game saved it: scrambled."""
    saved = json.loads(browser.execute_script("return localStorage['bitsprint/preferences.json']") or "{}")
    scrambled = base64.b64decode(saved.get("PlayerData", ""))
    return json.loads(bytes(a ^ b for a, b in zip(scrambled, itertools.cycle(b"TXw4_Gol"))) or "{}")


def put_aside():
    """The game must save now, as a phone may end a hidden page at any time."""
    browser.execute_script("delete localStorage['bitsprint/preferences.json']")
    browser.minimize_window()
    wait("saving when put aside", profile)


def come_back():
    browser.set_window_size(Width, Height)
    before = browser.get_screenshot_as_png()
    wait("moving again", lambda: browser.get_screenshot_as_png() != before)


# ---- what is tested, in this order ----

def first_start():
    open_page("computer")                                 # like a phone at home, without https
    assert len(browser.get_screenshot_as_png()) > 50_000, "the picture is nearly empty"


def first_lesson():
    wait("the end of the lesson", lambda: "tutorial_level" in profile().get("completedTutorials", []), play)
    assert profile()["coins"] > 0, "it paid nothing"


def aside_and_back():
    put_aside()
    come_back()


def coins_after_reload():
    earned = profile()["coins"]
    browser.refresh()
    wait("the picture after a reload", is_started)
    put_aside()
    assert profile()["coins"] >= earned, f"{earned} coins became {profile()['coins']}"


def start_without_net():
    open_page("localhost")                                # where browsers allow as much as over https
    wait("keeping the game", lambda: browser.execute_async_script("navigator.serviceWorker.getRegistration().then(r => arguments[0](r?.active?.state == 'activated'))"))
    server.shutdown()
    server.server_close()
    browser.refresh()
    wait("the picture without the net", is_started)


server = serve.Server(0)
threading.Thread(target=server.serve_forever, daemon=True).start()
browser = start_browser()
passed = failed = 0
try:
    for test in first_start, first_lesson, aside_and_back, coins_after_reload, start_without_net:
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
