// What the player does: touches, mouse and keys, as they stand in this frame. Positions are pixels with y up.
#pragma once
#include "engine/base/math.h"
#include <span>
#include <string>
#include <string_view>

struct Touch {
    int id = 0;
    Vec2 position, start;
    bool down = false, up = false;                        // it began or ended in this frame. After a very short touch, both are true
    bool lost = false;                                    // it ends as the system took the finger over: the player hasn't lifted it
};

enum class MouseButton { Left, Right, Middle };

struct Keystroke { std::string text, key; };              // either the text that it writes, as UTF-8, or the name of a key

class Input {
public:
    // The first finger; on a device without a touchscreen the left mouse button.
    static bool PointerDown();                            // pressed in this frame
    static bool PointerHeld();
    static bool PointerUp();                              // released in this frame
    static Vec2 PointerPosition();                        // where it is, or was last
    static std::span<const Touch> Touches();              // all fingers, the oldest first; the mouse counts as one where there is no touchscreen
    static bool TouchDown();                              // any of them came down in this frame
    static bool HasTouchscreen();
    static inline bool multiTouch = true;                 // off: other fingers don't count while one is down

    static bool MouseHeld(MouseButton button);
    static bool MouseUp(MouseButton button);
    static Vec2 MousePosition();
    static Vec2 Wheel();                                  // how far it was turned in this frame

    // Keys by name: "E", "Space", "Escape" (also a phone's back key), "Left", "F7", "Left Ctrl".
    static bool KeyDown(std::string_view name);
    static bool KeyHeld(std::string_view name);
    static bool KeyUp(std::string_view name);
    // What was typed or pasted in this frame, in its order: a phone corrects a word by many keys and a text at once. A held
    // key repeats.
    static std::span<const Keystroke> Typing();

    // Where input comes from: the window's events, the playtest and tests all use these. It shows from the next frame on.
    // `pressed` is true when a finger goes down or moves, and false when it is lifted. `moves` says that it was down before: if Release has
    // ended its touch meanwhile, it goes on, but presses nothing.
    static void FeedTouch(int id, Vec2 position, bool pressed, bool moves = false);
    static void FeedMouse(Vec2 position);
    static void FeedMouse(MouseButton button, bool pressed);
    static void FeedWheel(Vec2 turn);
    static void FeedKey(std::string_view name, bool pressed);        // pressed while it is down: it repeats
    static void FeedText(std::string_view text);
    static void SetTouchscreen(bool present);

    static void NextFrame();                              // called by the frame, before anything else
    static void Release();                                // releases everything, as the game goes to the background
};
