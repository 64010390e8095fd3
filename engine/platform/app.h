// The window, or a picture without one, and the system's events.
#pragma once
#include "engine/platform/screen.h"
#include <optional>
#include <string>

struct AppOptions {
    std::string title;
    int width = 1920, height = 1080;                      // size of the window, or of the picture without one
    bool window = true;                                   // false: draws into a picture, without a display
    std::optional<Rect> safeArea;                         // in pixels, y up. Without it, the system's answer counts
};

// Callbacks for events of the system. The main loop sets them.
struct SystemHandlers {
    void (*putAside)(bool aside) = [](bool) {};           // `aside`: to the background. Phones stop the process right after this
    void (*focus)(bool focused) = [](bool) {};
    void (*quit)() = [] {};
};

class App {
public:
    static bool Open(const AppOptions& options);          // false, with a message in the log, when there is no way to draw
    static void Close();
    static void TellWhyNot(const std::string& title, const std::string& why);   // shows why the game can't start. It is called instead of Open
    static bool IsOpen();
    static void Resize(int width, int height, std::optional<Rect> safeArea = {});   // the safe area counts only without a window

    static inline SystemHandlers handlers;

    static void PollEvents();                             // handles what the system reported since the last frame
    static void WaitForEvent();                           // returns after a short time even without an event
    static bool HasWindow();
    static void Show();                                   // shows the drawn picture in the window
    static bool SetVerticalSync(int refreshes);           // for each picture; 0: off. True when the display now sets the pace
    static void KeepAwake(bool on);                       // the display doesn't dim while nobody touches it
    static void ShowKeyboard(const Rect& field);          // on a phone, keeps `field` visible, in pixels with y up. See Input::Typing
    static void HideKeyboard();

    static std::string FindAssets(const char* wanted = nullptr);   // finds the folder of that name, or the one beside or above the executable
};
