// Touches and the mouse on the canvas. A component takes part by deriving from the interfaces it needs; what the touched
// graphic doesn't handle goes to the nearest object above it that does. Runs on real time, so also while the game is paused.
#pragma once
#include "engine/ui/graphic.h"

struct PointerEvent {
    int pointer = 0;                                      // which finger; -1: the mouse
    Vec2 position;                                        // on the screen, in pixels, y up
    Vec2 pressPosition, delta;                            // pressPosition: where it went down. delta: the way since the last event
    Vec2 speed;                                           // of the finger lately, in pixels a second; after a rest it is 0
    Vec2 scroll;                                          // the turn of the wheel
    bool dragging = false;
    Ref<GameObject> pressed;                              // what was touched when it went down
};

class IPressHandler {
public:
    virtual ~IPressHandler() = default;
    virtual void OnPointerDown(const PointerEvent& e) = 0;
    virtual void OnPointerUp(const PointerEvent& e) = 0;  // called wherever it is lifted, also when the press was cancelled or this component was disabled
};

class IClickHandler {
public:
    virtual ~IClickHandler() = default;
    virtual bool CanClick() const { return true; }        // called when the press begins and again when it ends
    // Called when it was pressed and lifted on the object. If the object also handles the drag, OnEndDrag comes first.
    virtual void OnPointerClick(const PointerEvent& e) = 0;
};

class IHoverHandler {                                     // called for everything on and below its object; a finger hovers while it touches
public:
    virtual ~IHoverHandler() = default;
    virtual void OnPointerEnter(const PointerEvent& e) = 0;
    virtual void OnPointerExit(const PointerEvent& e) = 0;
};

// A drag cancels the press, unless the same object handles both. If several fingers drag one object, it follows the last that began.
class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    virtual float DragDistance() const;                   // how far a press must move to become a drag, in pixels
    // Called when a finger comes down on it or on something in it. Returns whether it was running: then that finger holds it at
    // once, and touches nothing else.
    virtual bool Stop() { return false; }
    virtual void OnBeginDrag(const PointerEvent& e) = 0;  // its position is where the press became a drag; OnDrag follows with the way since then
    virtual void OnDrag(const PointerEvent& e) = 0;
    virtual void OnEndDrag(const PointerEvent& e) = 0;
};

class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(const PointerEvent& e) = 0;
};

class Pointers {
public:
    static std::vector<Graphic*> RaycastAll(Vec2 screen); // everything that catches touches there, the topmost first
    static Graphic* Raycast(Vec2 screen);                 // the topmost, or nullptr
    static bool IsOverUI(Vec2 screen) { return Raycast(screen); }

    static void Step();                                   // calls the handlers for this frame's input; engine/frame.cpp calls it
    static void Release();                                // ends all presses and drags without a click

    // How far a press must move to become a drag, unless its handler says otherwise, in pixels of a screen that is 1080 high. On
    // phones these are 8 to 11 points, as far as a finger slides in a tap.
    static inline float dragThreshold = 28;
    static float DragDistance();                          // the same in pixels of this screen
};

// Whether no CanvasGroup on or above the object disables its controls.
bool IsInteractable(const GameObject* object);
