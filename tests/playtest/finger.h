// A finger that plays. Its moves take time, like a person's, and reach the game as touches of the screen.
#pragma once
#include "engine/base/math.h"
#include <deque>

class Finger {
public:
    int frameRate = 60;                                   // of the phone it touches
    explicit Finger(int id = 0) : _id(id) {}
    void Tap(Vec2 at) { Drag(at, at, 0.05); }
    void Drag(Vec2 from, Vec2 to, double seconds, bool lift = true);
    void Lift();                                          // from where it last was
    void Swipe(Vec2 direction);                           // a short, quick one in the middle of the screen
    bool Busy() const { return !_path.empty(); }
    void Step();                                          // before each frame
private:
    struct Place { Vec2 at; bool pressed; };
    int _id;
    Vec2 _last;
    std::deque<Place> _path;                              // where it is in each coming frame
};
