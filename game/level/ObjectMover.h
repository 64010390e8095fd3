// Moves an object along a path around the place where it was put: a platform, or an item of a segment.
#pragma once
#include "engine/scene/assets.h"
#include <vector>

ENUM(MovementPattern, Linear, Circular, SineWave, Waypoint)
ENUM(SineAxis, Vertical, Horizontal)                      // Vertical: the wave goes up and down, and the drift sideways

// A path as it is authored. Places are offsets from where the object was put; units, seconds and degrees.
struct ObjectMovement {
    MovementPattern pattern = MovementPattern::Linear;
    Vec3 linearPointA, linearPointB{3, 0};                // the object moves to and fro between them
    float linearSpeed = 2;
    float linearStartPhase = 0;                           // the part of the way there and back at which it starts
    float circularRadius = 2, circularAngularSpeed = 90;
    float circularStartPhase = 0;                         // the part of a full turn at which it starts, like sineStartPhase
    SineAxis sineAxis = SineAxis::Vertical;
    float sineAmplitude = 0.5f;
    float sineFrequency = 1.5f;                           // radians per second
    float sineStartPhase = 0;
    float sineTravel = 0, sineTravelSpeed = 1;            // a slow drift across the wave. sineTravel is how far it goes to both sides
    float waypointSpeed = 2;
    std::vector<Vec3> waypoints;
    bool randomizePhase = false;
    void Describe(Fields& f);
};

// The current state of a movement. A plain value: to predict the movement, advance a copy.
class PathWalk {
public:
    void Start(const ObjectMovement& movement);
    void Restart();
    void Advance(float seconds);
    Vec3 Offset() const { return _offset; }               // how far the object is from where it was put
private:
    void FindOffset();
    ObjectMovement _movement;
    float _progress = 0;                                  // from point A to B, 0 to 1
    bool _towardsB = true;
    float _angle = 0, _time = 0;                          // radians, seconds
    int _waypoint = 0;                                    // the number of the next waypoint
    Vec3 _offset;
};

// Implemented by item components that move the item themselves: always, or from the moment that IsPulling is true.
class IHandlesOwnMovement { public: virtual ~IHandlesOwnMovement() = default; };
class IPullsObject { public: virtual ~IPullsObject() = default; virtual bool IsPulling() const = 0; };

class ObjectMover final : public Component {
public:
    void Initialize(const ObjectMovement& movement, Vec3 center = {}, bool heedsRules = true);   // the path lies around the current place, moved by `center`
    void ResetState();                                    // restarts the path from the current place
    void Stop() { _active = false; }
    bool IsActive() const { return _active; }
    const PathWalk& Walk() const { return _walk; }

    void Update() override;
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    void Place();
    PathWalk _walk;
    Vec3 _origin;                                         // the place is relative to its parent, which scrolls
    bool _active = false;
    bool _heedsRules = true;                              // when on, modifiers that make enemies faster affect it
};
