#include "engine/platform/app.h"
#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/platform/device.h"
#include "engine/platform/graphics.h"
#include "engine/sound/sound.h"
#include "engine/storage/storage.h"
#include <SDL.h>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <unistd.h>

namespace {
constexpr unsigned TimeToRead = 15;                       // seconds before a message closes by itself

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool hasWindow = false;

void MeasureScreen(std::optional<Rect> safeArea) {
    Screen::safeArea = safeArea ? *safeArea : Device::SafeArea();
    if (!hasWindow || !window) return;
    int display = SDL_GetWindowDisplayIndex(window);
    if (float dpi; SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0) Screen::dpi = dpi;
    if (SDL_DisplayMode mode; SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0) Screen::refreshRate = mode.refresh_rate;
}

Vec2 MousePixels(int x, int y) {                          // a unit of the window may be several pixels
    int w, h;
    SDL_GetWindowSize(window, &w, &h);
    return {float(x) * float(Screen::width) / float(std::max(1, w)), float(Screen::height) - float(y) * float(Screen::height) / float(std::max(1, h))};
}

// Phones stop the process right after these, so they are handled at once and not from the queue.
int OnSystemEvent(void*, SDL_Event* e) {
    if (e->type == SDL_APP_WILLENTERBACKGROUND) App::handlers.putAside(true);
    else if (e->type == SDL_APP_DIDENTERFOREGROUND) App::handlers.putAside(false);
    return 0;
}

void OnWindowEvent(const SDL_WindowEvent& e) {
    switch (e.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        SDL_GL_GetDrawableSize(window, &Screen::width, &Screen::height);
        MeasureScreen({});
        break;
    case SDL_WINDOWEVENT_DISPLAY_CHANGED: MeasureScreen({}); break;   // it may be faster or slower
    case SDL_WINDOWEVENT_MINIMIZED: App::handlers.putAside(true); break;
    case SDL_WINDOWEVENT_RESTORED: App::handlers.putAside(false); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: App::handlers.focus(false); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        if (hasWindow) StartSound();                      // again, if it was lost: perhaps the player has just mended it
        App::handlers.focus(true);
        break;
    }
}

std::string_view KeyName(SDL_Keycode key) { return key == SDLK_AC_BACK ? "Escape" : SDL_GetKeyName(key); }

bool Pastes(const SDL_Keysym& key) {
    bool command = key.mod & (KMOD_CTRL | KMOD_GUI) && !(key.mod & KMOD_ALT);   // some systems report the key for special letters as Ctrl and Alt
    return (key.sym == SDLK_v && command) || (key.sym == SDLK_INSERT && key.mod & KMOD_SHIFT) || key.sym == SDLK_PASTE;
}

void OnEvent(const SDL_Event& e) {
    auto finger = [&](bool pressed) {
        Input::SetTouchscreen(true);
        Input::FeedTouch(int(e.tfinger.fingerId), {e.tfinger.x * float(Screen::width), (1 - e.tfinger.y) * float(Screen::height)}, pressed, e.type == SDL_FINGERMOTION);
    };
    // A computer may have a mouse and a touchscreen: the one used last counts.
    auto mouse = [&](Sint32 x, Sint32 y) {
        if (Input::Touches().empty()) Input::SetTouchscreen(false);
        Input::FeedMouse(MousePixels(x, y));
    };
    auto button = [&](bool pressed) {
        mouse(e.button.x, e.button.y);
        if (e.button.button == SDL_BUTTON_LEFT) Input::FeedMouse(MouseButton::Left, pressed);
        if (e.button.button == SDL_BUTTON_RIGHT) Input::FeedMouse(MouseButton::Right, pressed);
        if (e.button.button == SDL_BUTTON_MIDDLE) Input::FeedMouse(MouseButton::Middle, pressed);
    };
    switch (e.type) {
    case SDL_QUIT: App::handlers.quit(); break;
    case SDL_APP_LOWMEMORY: Device::OnLowMemory(); break;
    case SDL_DISPLAYEVENT: MeasureScreen({}); break;      // when the phone is turned round, the notch is on the other side
    case SDL_WINDOWEVENT: OnWindowEvent(e.window); break;
    case SDL_FINGERDOWN: case SDL_FINGERMOTION: finger(true); break;
    case SDL_FINGERUP: finger(false); break;
    case SDL_MOUSEMOTION: mouse(e.motion.x, e.motion.y); break;
    case SDL_MOUSEBUTTONDOWN: button(true); break;
    case SDL_MOUSEBUTTONUP: button(false); break;
    case SDL_MOUSEWHEEL: Input::FeedWheel({e.wheel.preciseX, e.wheel.preciseY}); break;
    case SDL_KEYDOWN:
        Input::FeedKey(KeyName(e.key.keysym.sym), true);
        if (Pastes(e.key.keysym)) {
            char* text = SDL_GetClipboardText();
            Input::FeedText(text);
            SDL_free(text);
        }
        break;
    case SDL_KEYUP: Input::FeedKey(KeyName(e.key.keysym.sym), false); break;
    case SDL_TEXTINPUT: Input::FeedText(e.text.text); break;
    }
}

bool Fail(const char* what) {
    LogError(std::string("the game can't draw: ") + what + ": " + SDL_GetError());
    App::Close();
    return false;
}
}

bool App::Open(const AppOptions& options) {
    Close();
    hasWindow = options.window;
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");        // touches don't send mouse events as well
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetHint(SDL_HINT_VIDEODRIVER, hasWindow ? nullptr : "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("no display");
    // Without a display the library picks a driver that shows nothing: the game would run unseen, and couldn't be ended.
    const char* driver = SDL_GetCurrentVideoDriver();
    if (hasWindow && !std::getenv("SDL_VIDEODRIVER") && (!std::strcmp(driver, "offscreen") || !std::strcmp(driver, "dummy"))) {
        SDL_SetError("nobody would see it");
        return Fail("no display");
    }

    // Closing the terminal ends the game as Ctrl+C does there, so that the last seconds of a run are saved.
    if (hasWindow && std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | (hasWindow ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN);
    int width = options.width, height = options.height;
    if (SDL_Rect room; hasWindow && SDL_GetDisplayUsableBounds(0, &room) == 0 && (room.w <= width || room.h <= height)) {   // its frame needs room, too
        float fit = std::min(float(room.w) / float(width), float(room.h) / float(height)) * 0.9f;
        width = int(float(width) * fit);
        height = int(float(height) * fit);
    }
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!window) return Fail("no window");
    context = SDL_GL_CreateContext(window);
    if (!context) return Fail("no OpenGL ES 3.0");
    GraphicsContext::context++;
    GraphicsContext::ready = true;
    SetVerticalSync(hasWindow);
    if (hasWindow) Device::Ask();

    Screen::width = width;
    Screen::height = height;
    if (hasWindow) SDL_GL_GetDrawableSize(window, &Screen::width, &Screen::height);
    MeasureScreen(options.safeArea);
    Input::SetTouchscreen(hasWindow && SDL_GetNumTouchDevices() > 0);
    SDL_AddEventWatch(OnSystemEvent, nullptr);
    if (hasWindow) StartSound();
    return true;
}

void App::Close() {
    StopSound();
    SDL_DelEventWatch(OnSystemEvent, nullptr);
    GraphicsContext::ready = false;
    if (context) SDL_GL_DeleteContext(context);
    if (window) { SDL_DestroyWindow(window); SDL_QuitSubSystem(SDL_INIT_VIDEO); }
    context = nullptr;
    window = nullptr;
}

void App::TellWhyNot(const std::string& title, const std::string& why) {
    LogError(why);
    if (isatty(STDERR_FILENO)) return;                    // in a terminal, the player can read the log
    pthread_atfork(nullptr, nullptr, [] { alarm(TimeToRead); });   // the message is a process of its own. So no script waits for ever
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), why.c_str(), nullptr);
}

bool App::IsOpen() { return context; }

void App::Resize(int width, int height, std::optional<Rect> safeArea) {
    if (hasWindow) return SDL_SetWindowSize(window, width, height);
    Screen::width = width;
    Screen::height = height;
    MeasureScreen(safeArea);
}

void App::PollEvents() {
    if (!window) return;
    for (SDL_Event e; SDL_PollEvent(&e);) OnEvent(e);
}

void App::Show() { if (hasWindow && window) SDL_GL_SwapWindow(window); }
bool App::HasWindow() { return hasWindow && window; }

void App::WaitForEvent() { SDL_WaitEventTimeout(nullptr, 100); }

bool App::SetVerticalSync(int refreshes) { return context && SDL_GL_SetSwapInterval(refreshes) == 0 && refreshes; }
void App::KeepAwake(bool on) { if (on) SDL_DisableScreenSaver(); else SDL_EnableScreenSaver(); }
void App::ShowKeyboard(const Rect& field) {
    if (!window) return;
    int w, h;
    SDL_GetWindowSize(window, &w, &h);
    float x = float(w) / float(Screen::width), y = float(h) / float(Screen::height);   // a unit of the window may be several pixels
    SDL_Rect place{int(field.x * x), int((float(Screen::height) - field.Top()) * y), int(field.width * x), int(field.height * y)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}
void App::HideKeyboard() { if (window) SDL_StopTextInput(); }

std::string App::FindAssets(const char* wanted) {
    if (wanted) return wanted;
    std::filesystem::path base = std::filesystem::path(BakedFolder()).parent_path();   // the program's folder
    for (auto& near : {base / "assets", base / ".." / "assets", std::filesystem::path("assets")})
        if (std::filesystem::is_directory(near)) return near.string();
    return "assets";
}
