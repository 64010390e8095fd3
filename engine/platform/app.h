// The window, or a device without one, and what the system does to it.
#pragma once
#include "engine/platform/screen.h"
#include <optional>
#include <string>

struct AppOptions {
    std::string title;
    int width = 1920, height = 1080;                      // of the window, or of the device that is played without one
    bool window = true;                                   // without: the same drawing into a picture, no display needed
    std::optional<Rect> safeArea;                         // in pixels, y up; without: what the system says
};

// What the game does when the system does something to it. The main loop fills this in.
struct SystemHandlers {
    void (*putAside)(bool aside) = [](bool) {};           // phones stop the process right after it returned
    void (*focus)(bool focused) = [](bool) {};
    void (*quit)() = [] {};
};

class App {
public:
    static bool Open(const AppOptions& options);          // false, with a message in the log, when there is no way to draw
    static void Close();
    static void TellWhyNot(const std::string& title, const std::string& why);   // the game can't start: before Open, and then it ends
    static bool IsOpen();
    static void Resize(int width, int height, std::optional<Rect> safeArea = {});   // of a device without a window

    static inline SystemHandlers handlers;

    static void PollEvents();                             // what the system reported since the last frame
    static void WaitForEvent();                           // for a moment, until there is one
    static bool HasWindow();
    static void Show();                                   // puts the picture that was drawn on the window
    static bool SetVerticalSync(bool on);                 // true when the display now sets the pace
    static void KeepAwake(bool on);                       // the display doesn't dim while nobody touches it
    static void ShowKeyboard(const Rect& field);          // a phone's, beside that part of the screen; y up. See Input::Typing
    static void HideKeyboard();

    static std::string FindAssets(const char* wanted = nullptr);   // the folder of that name, or the one beside or above the executable
};
