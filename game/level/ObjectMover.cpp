#include "game/level/ObjectMover.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "game/modifiers/GameplayModifierManager.h"

namespace {
constexpr float ShortestWay = 0.01f, ArrivedAt = 0.05f, SlowestWave = 0.01f;
}

// ---- the path ----

void PathWalk::Start(const ObjectMovement& movement) {
    _movement = movement;
    Restart();
}

void PathWalk::Restart() {
    const ObjectMovement& m = _movement;
    _waypoint = 0;
    _offset = {};
    float random = m.randomizePhase ? Random::Value() : 0;
    _time = m.pattern == MovementPattern::SineWave ? (random + m.sineStartPhase) * 2 * Pi / std::max(m.sineFrequency, SlowestWave) : 0;
    _angle = (random + m.circularStartPhase) * 2 * Pi;
    float phase = Clamp01(random + m.linearStartPhase);
    _towardsB = phase <= 0.5f;
    _progress = 2 * (_towardsB ? phase : 1 - phase);
    FindOffset();
}

void PathWalk::Advance(float seconds) {
    const ObjectMovement& m = _movement;
    _time += seconds;
    switch (m.pattern) {
        case MovementPattern::Linear: {
            float length = Length(m.linearPointA - m.linearPointB);
            if (length < ShortestWay) return;
            _progress = MoveTowards(_progress, _towardsB ? 1.f : 0.f, m.linearSpeed * seconds / length);
            if (_progress == (_towardsB ? 1.f : 0.f)) _towardsB = !_towardsB;
            break;
        }
        case MovementPattern::Circular:
            _angle = std::fmod(_angle + m.circularAngularSpeed * DegToRad * seconds, 2 * Pi);
            break;
        case MovementPattern::SineWave: break;
        case MovementPattern::Waypoint: {
            if (m.waypoints.empty()) return;
            Vec3 target = m.waypoints[size_t(_waypoint)];
            _offset = MoveTowards(_offset, target, m.waypointSpeed * seconds);
            if (Length(target - _offset) < ArrivedAt) _waypoint = (_waypoint + 1) % int(m.waypoints.size());
            break;
        }
    }
    FindOffset();
}

void PathWalk::FindOffset() {
    const ObjectMovement& m = _movement;
    switch (m.pattern) {
        case MovementPattern::Linear: _offset = m.linearPointA + (m.linearPointB - m.linearPointA) * _progress; return;
        case MovementPattern::Circular: _offset = Vec3{std::cos(_angle), std::sin(_angle)} * m.circularRadius; return;
        case MovementPattern::SineWave: {
            float wave = m.sineAmplitude * std::sin(_time * m.sineFrequency);
            float drift = m.sineTravel > 0 && m.sineTravelSpeed > 0 ? PingPong(_time * m.sineTravelSpeed, 2 * m.sineTravel) - m.sineTravel : 0;
            _offset = m.sineAxis == SineAxis::Vertical ? Vec3{drift, wave} : Vec3{wave, drift};
            return;
        }
        case MovementPattern::Waypoint: return;           // Advance has set the offset
    }
}

// ---- the mover ----

void ObjectMover::Initialize(const ObjectMovement& movement, Vec3 center, bool heedsRules) {
    _heedsRules = heedsRules;
    _origin = gameObject->LocalPosition() + center;
    _walk.Start(movement);
    _active = true;
    Place();
}

void ObjectMover::ResetState() {
    _origin = gameObject->LocalPosition();
    _walk.Restart();
}

void ObjectMover::Place() { gameObject->SetLocalPosition(_origin + _walk.Offset()); }

void ObjectMover::Update() {
    if (!_active) return;
    auto pull = GetComponent<IPullsObject>();
    if (pull && pull->IsPulling()) return Stop();         // for good: resuming later, it would jump back
    _walk.Advance(Time::deltaTime * (_heedsRules ? GameplayModifierManager::Multiplier(GameplayModifierType::EnemySpeedMultiplier) : 1));
    Place();
}

void ObjectMover::Describe(Fields& f) { SHOW(_active); }
COMPONENT(ObjectMover)

void ObjectMovement::Describe(Fields& f) {
    FIELDS(pattern, linearPointA, linearPointB, linearSpeed, linearStartPhase, circularRadius, circularAngularSpeed, circularStartPhase,
           sineAxis, sineAmplitude, sineFrequency, sineStartPhase, sineTravel, sineTravelSpeed, waypointSpeed, waypoints, randomizePhase);
    for (auto* name : {"linearSpeed", "sineAmplitude", "sineTravel", "sineTravelSpeed", "waypointSpeed"}) f[name].Range(0, Infinity);
    for (auto* name : {"linearStartPhase", "circularStartPhase", "sineStartPhase"}) f[name].Range(0, 1);
    f["circularRadius"].Range(0.1f, Infinity);
    f["sineFrequency"].Range(SlowestWave, Infinity);
}
