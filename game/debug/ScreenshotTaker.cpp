#include "game/debug/ScreenshotTaker.h"
#include "engine/base/time.h"
#include "engine/draw/draw.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/storage/storage.h"
#include "engine/ui/layout.h"
#include "game/core/Note.h"
#include "game/core/SingleInstance.h"
#include <cstdlib>
#include <filesystem>

COMPONENT(ScreenshotTaker)
void ScreenshotTaker::Describe(Fields& f) {
    FIELDS(screenshotKey, superSize, showNotification, folderName, filePrefix);
    SHOW(_screenshotCount);
}

static std::string DesktopFolder() {                      // a phone has none: there they lie beside the saved game
    if (const char* desktop = std::getenv("XDG_DESKTOP_DIR")) return desktop;
    const char* home = std::getenv("HOME");
    return home ? std::string(home) + "/Desktop" : DataFolder();
}

void ScreenshotTaker::Awake() {
    if (!BecomeInstance(this)) return;
    _savePath = DesktopFolder() + "/" + folderName;
    std::filesystem::create_directories(_savePath);
    for (auto& file : std::filesystem::directory_iterator(_savePath)) _screenshotCount += file.path().extension() == ".png";
    Note(Tags::Debug, "[ScreenshotTaker] Ready. Press {0} to capture. Saving to: {1}", screenshotKey, _savePath);
}

void ScreenshotTaker::Update() { if (Input::KeyDown(screenshotKey)) CaptureScreenshot(); }

static Picture TakePicture(int times) {                   // rendered as on a screen `times` as large
    const Vec2 size = Screen::Size();
    const Rect safe = Screen::safeArea;
    Screen::width *= times;
    Screen::height *= times;
    Screen::safeArea = {safe.x * float(times), safe.y * float(times), safe.width * float(times), safe.height * float(times)};
    LayoutCanvases();
    DrawFrame();
    Picture picture = ReadPicture();
    Screen::width = int(size.x);
    Screen::height = int(size.y);
    Screen::safeArea = safe;
    LayoutCanvases();
    return picture;
}

void ScreenshotTaker::CaptureScreenshot() {
    const std::string path = _savePath + "/" + Format("{0}_{1:D3}_{2:yyyyMMdd_HHmmss}.png", filePrefix, ++_screenshotCount, Time::LocalDate());
    if (!TakePicture(superSize).SavePng(path)) return Logger::LogError("[ScreenshotTaker] " + path + " can't be written", Tags::Debug);
    Logger::LogInfo("[ScreenshotTaker] Screenshot saved: " + path, Tags::Debug);
    if (showNotification) Note(Tags::Debug, "<color=green>Screenshot #{0} saved!</color>", _screenshotCount);
}
