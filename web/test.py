#!/usr/bin/python3
"""Plays the page in build/page/ by touch, in Chromium at a phone's size and without a display. Ends with "N passed, N failed"."""
import json, os, sys, threading, time
import serve
from selenium import webdriver
from selenium.webdriver.common.actions.action_builder import ActionBuilder
from selenium.webdriver.common.actions.pointer_input import PointerInput

Patience = 600                                            # seconds for anything: a busy machine draws few pictures in one


def wait(what, done, meanwhile=lambda: time.sleep(0.2)):
    end = time.monotonic() + Patience
    while not done():
        assert time.monotonic() < end, f"{what}: not within {Patience} seconds"
        meanwhile()


def swipe(x, y):
    finger = ActionBuilder(browser, mouse=PointerInput("touch", "finger"), duration=80)
    finger.pointer_action.move_to_location(300, 150).pointer_down().move_to_location(300 + x, 150 + y).pointer_up()
    finger.perform()
    time.sleep(0.3)


def run():
    for way in ((0, -90), (90, 0), (0, 90)): swipe(*way)


def saved():
    """What the player owns, as the page has saved it."""
    return json.loads(browser.execute_script("return localStorage['saved/cloud.player_save']") or "{}")


def open_game(host):
    browser.get(f"http://{host}:{server.server_port}")
    wait("the first picture", lambda: browser.execute_script("return document.body.className == 'started'"))


def test_first_start():
    open_game("computer")
    assert len(browser.get_screenshot_as_png()) > 50_000, "the picture is nearly empty"


def test_lesson():
    wait("coins from the first lesson", lambda: saved().get("coins"), run)
