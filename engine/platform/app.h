// The window, or a device without one: opens it, runs the main loop and tells the game what the system does to it.
#pragma once
#include "engine/platform/screen.h"
#include <optional>
#include <string>

struct AppOptions {
    std::string title = "Bitsprint";
    int width = 1920, height = 1080;                      // of the window, or of the device that is played without one
    bool window = true;                                   // without: the same drawing into a picture, no display needed
    std::optional<Rect> safeArea;                         // in pixels, y up; without: what the system says
};

class App {
public:
    static bool Open(const AppOptions& options);          // false, with a message in the log, when there is no way to draw
    static void Close();
    static bool IsOpen();
    static void Resize(int width, int height, std::optional<Rect> safeArea = {});   // of a device without a window

    static void Run();                                    // frames until the game or the player quits
    static void PollEvents();                             // what the system reported since the last frame
    static bool HasWindow();
    static void Show();                                   // puts the picture that was drawn on the window
    static void SetVSync(bool on);
    static void SetFrameRateLimit(int framesPerSecond);   // 0: none but the display's
    static void KeepAwake(bool on);                       // the display doesn't dim while nobody touches it
    static void ShowKeyboard(bool show);                  // typed text arrives in Input::TypedText

    static std::string FindAssets(const char* wanted = nullptr);   // the folder of that name, or the one beside or above the executable
};
