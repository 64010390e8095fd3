// A simulated finger. Its moves take time, like a person's, and reach the game as touches of the screen.
#pragma once
#include "engine/base/math.h"
#include <deque>

class Finger {
public:
    static constexpr double SwipeSeconds = 0.05;
    int frameRate = 60;                                   // has to be the frame rate of the game
    explicit Finger(int id = 0) : _id(id) {}
    void Tap(Vec2 at) { Drag(at, at, 0.05); }
    void Drag(Vec2 from, Vec2 to, double seconds, bool lift = true);
    void Lift();                                          // lifts the finger at its last position
    void Swipe(Vec2 direction);                           // makes a short, quick swipe from the middle of the screen
    bool Busy() const { return !_path.empty(); }
    void Step();                                          // call it before each frame
private:
    struct Place { Vec2 at; bool pressed; };
    int _id;
    Vec2 _last;
    std::deque<Place> _path;                              // its position in each of the next frames
};
