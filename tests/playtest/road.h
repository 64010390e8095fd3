// The visible road ahead: ground, platforms, hazards and pickups. A new kind of obstacle or platform must be added in road.cpp.
#pragma once
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include <array>
#include <vector>

class Collider;
class GameObject;
class LaserObstacle;

// Places are seen from the feet of the player. All of it moves to the left at the speed of the run.
struct Road {
    static constexpr float Horizon = 1.8f;                // seconds that the runner thinks ahead
    static constexpr float ColumnWidth = 0.2f;

    bool seesPickups = false;
    void Look(Vec2 feet);                                 // fills in the lists below; needs the other values

    float speed = 0;                                      // units per second, without an overclock
    float overclock = 1, overclockLeft = 0;               // the factor of an overclock, and the seconds that remain
    float Way(float seconds) const { return speed * (seconds + (overclock - 1) * std::min(seconds, overclockLeft)); }

    struct Piece { float end, lowest; };                  // a piece of the road's own line
    std::vector<Piece> pieces;                            // from left to right
    float FallsOutAt(float x) const;                      // the height below which no jump leads back

    std::vector<std::array<float, 4>> columns;            // heights one can stand on, from the top; -Infinity: none

    // Where a thing that goes round on a path of its own will be, from where it is now.
    struct Path {
        static constexpr float Grain = 0.1f;              // seconds between two places
        std::array<Vec2, size_t(Horizon / Grain) + 2> places{};
        void Foresee(const Collider& thing);
        Vec2 At(float time) const;
    };

    // A platform, which may move, give way or throw.
    struct Surface {
        Vec2 left, right;                                 // the ends of the upper edge, as they are now
        Path path;
        float carriesFor = Infinity;                      // the platform carries for so many seconds from now on
        float staysFor = Infinity;                        // the platform stays for so many seconds after the first touch
        Vec2 throws;                                      // units per second
        float gravity = 1;
        Ref<Collider> collider;

        float HeightAt(float x, float time) const;        // the height at that place and time. -Infinity beside the platform
    };
    std::vector<Surface> surfaces;

    struct Pad { Rect box; Vec2 throws; };                // throws the player when touched
    std::vector<Pad> pads;

    struct Hazard {
        Rect box;
        float drift = 0;                                  // units per second along the road, in addition to the road's speed
        Path path{};
        bool onlyForDash = false;                         // hurts only when the player dashes or drops into it
        bool onlyWithoutDash = false;                     // hurts only when the player does neither
        const LaserObstacle* laser = nullptr;             // hurts while this one burns
        const GameObject* object = nullptr;               // nullptr: a shot, which flies straight on, and may appear at any moment
    };
    std::vector<Hazard> hazards;
    std::vector<Hazard> pickups;                          // portals are pickups, too, as they lead to more of them

    // The highest ground at or below `from`, reaching `margin` to both sides; -Infinity over a hole.
    float GroundBelow(float x, float from, float margin, float time, const Surface*& surface) const;
    float SolidBelow(float x, float from, float margin) const;   // does not count platforms
};
