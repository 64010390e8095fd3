// A simulated finger. Its moves take time, like a person's, however long the game's frames are, and reach it as touches of the screen.
#pragma once
#include "engine/base/math.h"
#include <deque>

class Finger {
public:
    static constexpr double SwipeSeconds = 0.05;
    explicit Finger(int id = 0) : _id(id) {}
    void Tap(Vec2 at) { Drag(at, at, 0.05); }
    void Drag(Vec2 from, Vec2 to, double seconds, bool lift = true);
    void Lift();                                          // lifts the finger at its last position
    void Swipe(Vec2 direction);                           // makes a short, quick swipe from the middle of the screen
    bool Busy() const { return !_path.empty(); }
    void Step(double seconds);                            // call it before each frame, with the length of that
private:
    struct Place { Vec2 at; bool pressed; };
    int _id;
    Vec2 _last;
    std::deque<Place> _path;                              // where the screen will feel it next
    double _due = 0;                                      // the number of these places whose time has come
};
