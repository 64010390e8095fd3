#include "tests/playtest/runner.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "game/core/ITutorial.h"
#include "game/core/ServiceLocator.h"
#include "game/enemies/EnemyBase.h"
#include "game/enemies/EnemyChaseBehavior.h"
#include "game/enemies/EnemyHoverBehavior.h"
#include "game/enemies/ObjectShooter.h"
#include "game/enemies/Projectile.h"
#include "game/core/ViewEdges.h"
#include "game/hazards/CrateObstacle.h"
#include "game/hazards/DroneObstacle.h"
#include "game/hazards/HoleObstacle.h"
#include "game/hazards/LaserObstacle.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ObjectMover.h"
#include "game/level/ScrollService.h"
#include "game/microgames/HackObstacle.h"
#include "game/platforms/BouncePlatform.h"
#include "game/platforms/SurfacePlatforms.h"
#include "game/platforms/VanishingPlatforms.h"
#include "game/player/PlayerController.h"
#include "game/powerups/PowerUpManager.h"
#include "game/powerups/PowerUps.h"
#include "game/run/GameplayManager.h"
#include "game/run/SpeedController.h"
#include "tests/playtest/finger.h"
#include <array>
#include <unordered_set>

namespace {
constexpr int FramesBetweenLooks = 3;
constexpr float Horizon = 1.8f;                           // seconds that it thinks ahead
constexpr float StepTime = 0.02f;
constexpr int StepsPerMove = 5;                           // a move is decided this often
constexpr int StepsToSwipe = 3;                           // a swipe takes so long to reach the game
constexpr float SwipeTime = StepsToSwipe * StepTime;
constexpr float ColumnWidth = 0.2f, Behind = 2;
constexpr float PathGrain = 0.1f;                         // seconds: a platform's way is thought through in such steps
constexpr float PushTime = 0.6f, UsualPush = 16;          // seconds in which a push along the road fades; units per second
constexpr float DashDoubt = 0.15f;                        // seconds by which a dash may end later than thought
constexpr float RushDoubt = 0.5f;                         // units that it may have carried less far, or farther
constexpr float FallDoubt = 0.25f;                        // units that a fall may have gone deeper when a dash ends it
constexpr float DeepestFall = 1.5f;                       // units below the road from which a jump still brings one back
constexpr float FeetDoubt = 0.2f;                         // units between feet and what they stand on
constexpr float MayTurn = 0.25f;                          // seconds in which a flier may have turned round
constexpr float MayBurn = 0.08f;                          // seconds by which a beam may light up sooner or go out later
constexpr float MayShoot = 1.5f;                          // units that a shot may be ahead of its shooter, when both are met
constexpr float MayRise = 0.3f;                           // seconds in which a hunter follows a jump
constexpr std::array<float, 3> Margins = {0.35f, 0.15f, 0.02f};   // kept from hazards and edges, where there is room

constexpr float SameHole = 1;                             // units by which its edge may seem to move

enum class Move { None, Jump, Drop, Dash };
constexpr std::array<Move, 4> Moves = {Move::None, Move::Jump, Move::Drop, Move::Dash};
constexpr std::array<Move, 4> HurriedMoves = {Move::Dash, Move::None, Move::Jump, Move::Drop};
constexpr float TooClose = 9;                             // of the wall behind: time for a dash

// A platform, which may move, give way or throw.
struct Surface {
    Vec2 left, right;                                     // of its upper edge, now
    std::array<Vec2, size_t(Horizon / PathGrain) + 2> way{};   // from there, at each step
    float carriesFor = Infinity;                          // seconds from now,
    float staysFor = Infinity;                            // or from the first touch
    Vec2 throws;                                          // units per second
    float gravity = 1;
    Ref<Collider> collider;

    // The height there and then; -Infinity beside it.
    float HeightAt(float x, float time) const {
        Vec2 moved = way[std::min(size_t(time / PathGrain), way.size() - 1)];
        x -= moved.x;
        if (time > carriesFor || x < left.x || x > right.x) return -Infinity;
        return moved.y + Lerp(left.y, right.y, InverseLerp(left.x, right.x, x));
    }
};

// What lies ahead, seen from the player. All of it moves to the left at the speed of the run.
struct Road {
    float speed = 0;                                      // units per second, once the overclock is over:
    float overclock = 1, overclockLeft = 0;               // the factor it brings, and for how many seconds
    float Way(float seconds) const { return speed * (seconds + (overclock - 1) * std::min(seconds, overclockLeft)); }

    struct Piece { float end, lowest; };                  // of the road's own line
    std::vector<Piece> pieces;                            // from left to right
    float FallsOutAt(float x) const {                     // the height below which there is no coming back
        for (auto& piece : pieces) if (x <= piece.end) return piece.lowest - DeepestFall;
        return -Infinity;
    }
    std::vector<std::array<float, 4>> columns;            // heights one can stand on, from the top; -Infinity: none
    struct Hazard {
        Rect box;
        float drift;                                      // units per second along the road, by itself
        bool onlyForDash;                                 // hurts who dashes or drops into it, and nobody else
        bool onlyWithoutDash = false;                     // the other way round
        const LaserObstacle* laser = nullptr;             // hurts while this one burns
        const GameObject* who = nullptr;
    };
    std::vector<Hazard> hazards;
    std::vector<Surface> surfaces;
    struct Pad { Rect box; Vec2 throws; };                // thrown is whoever runs into it
    std::vector<Pad> pads;

    // The highest ground at or below `from`, reaching `margin` to both sides; -Infinity over a hole.
    float GroundBelow(float x, float from, float margin, float time, const Surface*& surface) const {
        surface = nullptr;
        float ground = SolidBelow(x, from, margin);
        for (auto& s : surfaces) {
            float height = std::min(s.HeightAt(x - margin, time), s.HeightAt(x + margin, time));
            if (height <= from && height > ground) { ground = height; surface = &s; }
        }
        return ground;
    }

    float SolidBelow(float x, float from, float margin) const {
        float lowest = Infinity;
        for (float at : {x - margin, x + margin}) {
            int column = int((at + Behind) / ColumnWidth);
            float height = -Infinity;
            if (column >= 0 && column < int(columns.size()))
                for (float h : columns[size_t(column)]) if (h <= from) { height = h; break; }
            lowest = std::min(lowest, height);
        }
        return lowest;
    }
};

// The player as the rules of its movement see it, reduced to what decides between life and death.
struct Stance {
    float x = 0, y = 0, speedY = 0;                       // of the feet
    float rush = 0;                                       // units that dashes have added to the way of the road
    bool grounded = true, dropped = false;
    int airJumps = 1;
    float coyote = 0, slide = 0, dash = 0, dashCooldown = 0;
    float push = 0, pushSpeed = 0, gravity = 1;
    const Surface* on = nullptr;                          // that it stands on,
    float since = 0;                                      // seconds from now

    uint64_t Key(int step) const {                        // equal for states that come to the same
        auto part = [](float v, float grain, int bits) { return uint64_t(int64_t(std::lround(v / grain)) & ((1 << bits) - 1)); };
        return uint64_t(step) | part(y, 0.1f, 11) << 8 | part(speedY, 0.8f, 8) << 19 | part(slide, 0.1f, 4) << 27 | part(dash, 0.1f, 4) << 31
            | part(dashCooldown, 0.1f, 5) << 35 | part(x, 0.1f, 5) << 40 | uint64_t(grounded) << 45 | uint64_t(dropped) << 46 | uint64_t(airJumps) << 47
            | part(rush, 0.2f, 6) << 49 | part(push, 0.2f, 2) << 55 | uint64_t(gravity < 1) << 57;
    }
};

class Foresight {
public:
    Foresight(const Road& road, const PlayerPhysicsConfigSO& rules, Vec2 size, float margin, bool hurried)
        : _road(road), _rules(rules), _size(size), _margin(margin), _hurried(hurried) {
        _gravity = rules.gravityScale * std::abs(Physics::gravity.y);
    }

    // The first move of a way to live through the horizon, doing as little as possible; false when there is none.
    bool Find(const Stance& body, Move& first) { return Live(body, 0, &first); }
    int furthest = 0;                                     // step that the best way reached
    Move best = Move::None;

    // What becomes of who does nothing, and when a move comes too late. All times are seconds from now.
    struct Fate {
        const Road::Hazard* threat = nullptr;             // none: a hole
        float met = 0, lastMove = 0;
    };
    bool FindFate(const Stance& now, Fate& fate) {        // false: nothing happens to him, or nothing can save him any more
        std::vector<Stance> idle;
        Stance body = now;
        bool lives = true;
        for (int step = 0; lives && float(step) * StepTime < Horizon; step++) {
            idle.push_back(body);
            if (body.grounded) fate.met = float(step) * StepTime;
            lives = Advance(body, step);
        }
        if (lives) return false;
        fate.threat = _hurtBy;
        if (fate.threat) fate.met = float(idle.size() - 1) * StepTime;
        for (int step = int(idle.size()); step-- > 0;)
            for (Move move : {Move::Jump, Move::Drop, Move::Dash}) {
                if (!Allowed(idle[size_t(step)], move)) continue;
                body = idle[size_t(step)];
                Do(body, move);
                int alive = 0;
                while (alive < StepsPerMove && Advance(body, step + alive)) alive++;
                _seen.clear();
                if (alive < StepsPerMove || !Live(body, step + alive, nullptr)) continue;
                fate.lastMove = float(step) * StepTime;
                return true;
            }
        return false;
    }

private:
    bool Live(const Stance& from, int step, Move* first) {
        if (step * StepTime >= Horizon) return true;
        if (!_seen.insert(from.Key(step)).second) return false;
        for (Move move : first && _hurried ? HurriedMoves : Moves) {
            if (!Allowed(from, move)) continue;
            if (first) _first = move;
            Stance body = from;
            int alive = 0;
            for (; alive < StepsPerMove; alive++) {
                if (alive == StepsToSwipe) Do(body, move);
                if (!Advance(body, step + alive)) break;
            }
            if (step + alive > furthest) {
                furthest = step + alive;
                best = _first;
            }
            if (alive == StepsPerMove && Live(body, step + StepsPerMove, nullptr)) {
                if (first) *first = move;
                return true;
            }
        }
        return false;
    }

    bool Allowed(const Stance& b, Move move) const {
        if (_lessons && !IsLearned(b, move)) return false;
        switch (move) {
            case Move::None: return true;
            case Move::Jump: return b.grounded || b.coyote > 0 || b.airJumps > 0;
            case Move::Drop: return b.grounded ? b.slide <= _rules.slideDuration - _rules.slideCooldown : !b.dropped;
            case Move::Dash: return b.dash <= 0 && b.dashCooldown <= 0 && b.slide <= 0;   // it would stand up under what it slides under
        }
        return false;
    }

    bool IsLearned(const Stance& b, Move move) const {
        using Action = TutorialDismissAction;
        if (move == Move::Jump && !b.grounded && b.coyote <= 0 && _lessons->IsAbilityLocked(TutorialAbilityUnlock::DoubleJump)) return false;
        Action action = move == Move::Jump ? Action::Jump : move == Move::Dash ? Action::Dash : b.grounded ? Action::Slide : Action::DownDash;
        return move == Move::None || !_lessons->IsActionLocked(action);
    }

    void Do(Stance& b, Move move) const {
        if (move == Move::Jump && Allowed(b, move)) {
            if (!b.grounded && b.coyote <= 0) b.airJumps--;
            b.speedY = _rules.jumpForce;
            b.grounded = false;
            b.coyote = b.slide = b.dash = 0;
        } else if (move == Move::Drop && Allowed(b, move)) {
            b.dash = 0;
            if (b.grounded) b.slide = _rules.slideDuration;
            else {
                b.speedY = -std::min(_rules.jumpForce * _rules.downDashForceMultiplier, _rules.MaxFallSpeed());
                b.dropped = true;
            }
        } else if (move == Move::Dash && Allowed(b, move)) {
            b.dash = _rules.dashDuration;
            b.dashCooldown = _rules.dashDuration + _rules.dashCooldown;
            if (!b.grounded && b.speedY <= 0) b.y -= FallDoubt;
            b.speedY = b.slide = 0;
        }
    }

    bool Advance(Stance& b, int step) {                   // false: this was a mistake
        if (b.dash > 0 && _rules.dashCameraFollow) b.rush += _road.speed * (_rules.dashScrollBoostMultiplier - 1) * StepTime;
        if (b.push > 0) b.rush += b.pushSpeed * b.push / PushTime * StepTime;
        b.push = std::max(0.f, b.push - StepTime);
        float time = StepTime * float(step + 1), roadX = b.x + b.rush + _road.Way(time);
        const Surface* surface = nullptr;
        b.slide = std::max(0.f, b.slide - StepTime);
        b.dashCooldown = std::max(0.f, b.dashCooldown - StepTime);
        if (b.dash > 0) b.x = std::min(b.x + _rules.dashDistance * StepTime / _rules.dashDuration * 2, _rules.dashMaxOffsetFromTargetX);

        if (b.grounded) {
            float ground = _road.GroundBelow(roadX, b.y + 0.5f, _margin, time, surface);
            if (surface && surface != b.on && ground > b.y + 0.1f) ground = _road.SolidBelow(roadX, b.y + 0.5f, _margin);   // no sides
            bool holds = !b.on || surface != b.on || time - b.since < b.on->staysFor;
            if (ground > b.y - 0.5f && holds) {
                b.y = ground;
                if (surface != b.on) StandOn(b, surface, time);
            } else {
                b.grounded = false;
                b.slide = b.speedY = 0;
                b.coyote = _rules.coyoteTime;
            }
        } else if (b.dash <= 0) {
            float gravity = _gravity * b.gravity, speed = std::abs(b.speedY);
            if (speed > 0.01f && speed < _rules.apexVelocityThreshold) gravity *= _rules.apexGravityMultiplier;
            else if (b.speedY < 0) gravity *= _rules.fallGravityMultiplier;
            b.speedY = std::max(b.speedY - gravity * StepTime, -_rules.MaxFallSpeed());
            b.coyote -= StepTime;
            float from = b.y;
            b.y += b.speedY * StepTime;
            float ground = b.speedY < 0 ? _road.GroundBelow(roadX, from + 0.05f, _margin, time, surface) : -Infinity;
            if (ground >= b.y) {
                b = {.x = b.x, .y = ground, .rush = b.rush, .dashCooldown = b.dashCooldown, .push = b.push, .pushSpeed = b.pushSpeed};
                StandOn(b, surface, time);
            }
            _hurtBy = nullptr;
            if (b.y < _road.FallsOutAt(roadX)) return false;
        } else if (_road.SolidBelow(roadX, b.y + 0.5f, 0) > b.y + 0.02f) {   // it had begun to fall, and dashes into the far edge
            _hurtBy = nullptr;
            return false;
        }
        b.dash = std::max(0.f, b.dash - StepTime);

        float width = _size.x, height = _size.y;
        if (b.slide > 0) {
            width *= _rules.slideColliderWidthMult;
            height *= 0.5f + _rules.slideColliderHeightMult / 2 - _rules.slideColliderOffsetDownMult;
        }
        float below = b.dash > 0 && !b.grounded ? FallDoubt : 0;
        float doubt = _margin + (b.rush > 0 ? RushDoubt : 0);
        Rect body{roadX - width / 2 - doubt, b.y - below, width + 2 * doubt, height + below + std::min(_margin, 0.1f)};
        for (auto& pad : _road.pads)
            if (pad.box.Overlaps(body) && pad.box.x + ColumnWidth + _road.speed * StepTime > body.x + body.width) Throw(b, pad.throws);   // it has just come
        bool rushes = b.dropped || b.dash > 0 || b.dashCooldown > _rules.dashCooldown - DashDoubt;
        for (auto& hazard : _road.hazards) {
            if (hazard.onlyForDash && !rushes) continue;
            if (hazard.onlyWithoutDash && (b.dropped || b.dash > DashDoubt)) continue;
            if (hazard.laser && !hazard.laser->BurnsIn(time - MayBurn) && !hazard.laser->BurnsIn(time + MayBurn)) continue;
            Rect box = hazard.box;
            float turn = std::abs(hazard.drift) * MayTurn;
            box.x += hazard.drift * StepTime * float(step + 1) - turn;
            box.width += 2 * turn;
            _hurtBy = &hazard;
            if (box.Overlaps(body)) return false;
        }
        return true;
    }

    static void StandOn(Stance& b, const Surface* surface, float time) {
        b.on = surface;
        b.since = time;
        b.gravity = surface ? surface->gravity : 1;
        if (surface) Throw(b, surface->throws);
    }

    static void Throw(Stance& b, Vec2 speed) {
        if (speed.x != 0) { b.push = PushTime; b.pushSpeed = speed.x; }
        if (speed.y <= 0) return;
        b.speedY = speed.y;
        b.grounded = b.dropped = false;
        b.coyote = b.slide = b.dash = 0;
        b.on = nullptr;
    }

    const Road& _road;
    const PlayerPhysicsConfigSO& _rules;
    Vec2 _size;
    float _margin, _gravity;
    bool _hurried;
    const ITutorial* _lessons = ServiceLocator::Get<ITutorial>();
    Move _first = Move::None;
    const Road::Hazard* _hurtBy = nullptr;
    std::unordered_set<uint64_t> _seen;
};

// How a platform will behave, as a player knows it who has met it before.
void Foresee(const Collider& collider, Surface& s) {
    GameObject& o = *collider.gameObject;
    if (auto mover = collider.GetComponentInParent<ObjectMover>(); mover && mover->IsActive()) {
        PathWalk walk = mover->Walk();
        Vec3 now = walk.Offset();
        for (Vec2& at : s.way) { at = (walk.Offset() - now).xy(); walk.Advance(PathGrain); }
    }
    if (auto falling = o.GetComponent<FallingPlatform>()) s.staysFor = falling->fallDelay;
    if (auto crumbling = o.GetComponent<CrumblingPlatform>()) s.staysFor = crumbling->CarriesFor();
    if (auto glitch = o.GetComponent<GlitchPlatform>()) s.carriesFor = glitch->CarriesFor();
    if (auto bouncer = o.GetComponent<BouncePlatform>()) s.throws = {0, bouncer->jumpForce};
    if (auto trampoline = o.GetComponent<TrampolinePlatform>()) s.throws = {0, trampoline->jumpForce};
    if (auto trampoline = o.GetComponent<Trampoline>()) s.throws = {0, trampoline->bounceVelocity};
    if (auto ice = o.GetComponent<SlipperyPlatform>(); ice && ice->modifyGravityWhileOn) s.gravity = ice->gravityMultiplier;
}

Vec2 ThrownBy(const GameObject& pad) {
    if (auto ramp = pad.GetComponent<BounceDirectional>()) return ramp->Thrown();
    if (auto vent = pad.GetComponent<GravityFlipPlatform>()) return {0, vent->Thrown()};
    if (auto boost = pad.GetComponent<SpeedBoostPad>()) return {boost->boostForce, 0};
    return {};
}

Road Look(Vec2 feet, Road road) {
    static const LayerMask Ground{"Ground"}, Platforms{"Platform"}, Obstacles{"Obstacle", "Obstacles", "Enemy"};
    constexpr float Above = 8, Below = 12;
    float length = Behind + road.Way(Horizon) + 10;          // two dashes farther than a plain run
    for (float x = ColumnWidth / 2; x < length; x += ColumnWidth) {
        auto& heights = road.columns.emplace_back();
        heights.fill(-Infinity);
        std::array<RayHit, 4> hits;
        int count = Raycast(feet + Vec2{x - Behind, Above}, {0, -1}, Above + Below, Ground, hits);
        for (int i = 0; i < count; i++) {
            heights[size_t(i)] = hits[size_t(i)].point.y - feet.y;
        }
    }
    for (auto& piece : GameplayManager::Instance->levelGenerator->SpawnedSegments())
        if (piece.segment) road.pieces.push_back({piece.endX - feet.x, std::min(piece.segment->GetStartPosition().y, piece.segment->GetEndPosition().y) - feet.y});
    std::array<Ref<Collider>, 64> found;
    auto search = [&](LayerMask layers) { return OverlapBox(feet + Vec2{length / 2 - Behind, 0}, {length, Above + Below}, layers, found, Triggers::Include); };
    int count = search(Platforms);
    for (int i = 0; i < count; i++) {
        const Collider& collider = *found[size_t(i)];
        Bounds box = collider.WorldBounds();
        if (collider.isTrigger) {
            Vec2 throws = ThrownBy(*collider.gameObject);
            if (!(throws == Vec2{})) road.pads.push_back({{box.min.x - feet.x, box.min.y - feet.y, box.Size().x, box.Size().y}, throws});
            continue;
        }
        Surface& s = road.surfaces.emplace_back();
        s.left = Vec2{box.min.x, box.max.y} - feet;
        s.right = Vec2{box.max.x, box.max.y} - feet;
        if (auto* deck = dynamic_cast<const BoxCollider*>(&collider)) {
            Vec2 middle = deck->offset + Vec2{0, deck->size.y / 2}, half{deck->size.x / 2, 0};
            s.left = deck->gameObject->ToWorld(middle - half).xy() - feet;
            s.right = deck->gameObject->ToWorld(middle + half).xy() - feet;
        }
        s.collider = found[size_t(i)];
        Foresee(collider, s);
    }
    count = search(Obstacles);
    for (int i = 0; i < count; i++) {
        Bounds box = found[size_t(i)]->WorldBounds();
        Rect place{box.min.x - feet.x, box.min.y - feet.y, box.Size().x, box.Size().y};
        if (auto enemy = found[size_t(i)]->GetComponent<EnemyBase>()) {
            Vec3 heading;
            float upAndDown = 0;
            if (auto patrol = enemy->GetComponent<EnemyPatrolBehavior>()) heading = patrol->Heading();
            if (auto hover = enemy->GetComponent<EnemyHoverBehavior>()) upAndDown = hover->verticalAmplitude;
            if (auto chase = enemy->GetComponent<EnemyChaseBehavior>(); chase && chase->IsActivelyChasing()) {
                heading = chase->Heading();
                upAndDown = Length(heading) * MayRise;
            }
            place.y -= upAndDown;
            place.height += 2 * upAndDown;
            if (enemy->GetComponent<ObjectShooter>()) {
                place.x -= MayShoot;
                place.width += MayShoot;
            }
            road.hazards.push_back({place, heading.x, false, enemy->destroyableByDash, nullptr, enemy->gameObject});
            continue;
        }
        if (auto shot = found[size_t(i)]->GetComponent<Projectile>()) {
            road.hazards.push_back({.box = place, .drift = shot->Velocity().x, .onlyForDash = false});   // one jump takes it and its shooter
            continue;
        }
        ObstacleBase* obstacle = found[size_t(i)]->GetComponentInParent<ObstacleBase>();
        if (!obstacle || dynamic_cast<HackObstacle*>(obstacle)) continue;   // it stops the run before one is there
        if (dynamic_cast<HoleObstacle*>(obstacle) || dynamic_cast<CrateBonusObstacle*>(obstacle)) continue;
        auto* laser = dynamic_cast<LaserObstacle*>(obstacle);
        if (laser) {
            Bounds beam = laser->BeamBounds();
            road.hazards.push_back({.box = {beam.min.x - feet.x, beam.min.y - feet.y, beam.Size().x, beam.Size().y}, .laser = laser, .who = laser->gameObject});
        }
        auto* drone = dynamic_cast<DroneObstacle*>(obstacle);
        road.hazards.push_back({.box = place, .drift = drone ? drone->Heading().x : 0, .onlyForDash = bool(dynamic_cast<CrateTrapObstacle*>(obstacle)),
                                .laser = laser, .who = obstacle->gameObject});
    }
    return road;
}
}

void Runner::Step(Finger& finger) {
    auto* run = GameplayManager::Instance.get();
    auto* player = run ? run->GetPlayer() : nullptr;
    if (!player || !run->AllowsPlayerInput() || player->IsRunOutActive() || Time::timeScale == 0) return;
    if (player->IsGrounded()) { _airJumps = 1; _dropped = false; _leftGround = Time::time; }
    if (finger.Busy() || --_rest > 0) return;
    _rest = FramesBetweenLooks;

    const PlayerPhysicsConfigSO& rules = *player->FindComponent<PlayerController>()->PhysicsConfigAsset();
    auto* body = player->FindComponent<Body>();
    auto* capsule = player->FindComponent<CapsuleCollider>();
    Vec2 size = player->State() == PlayerState::Sliding ? _size : _size = capsule->size;
    Vec2 feet = body->Position() + capsule->offset - Vec2{0, size.y / 2};

    Stance now;
    now.grounded = player->IsGrounded();
    now.speedY = now.grounded ? 0 : body->velocity.y;
    now.airJumps = _airJumps;
    now.dropped = _dropped;
    auto left = [](double since, float duration) { return std::max(0.f, float(since + duration - Time::time)); };
    if (!now.grounded && now.speedY <= 0) now.coyote = left(_leftGround, rules.coyoteTime);
    if (player->State() == PlayerState::Sliding) now.slide = left(_slideStart, rules.slideDuration);
    if (player->IsDashing()) now.dash = left(_dashStart, rules.dashDuration);
    now.dashCooldown = left(_dashStart, rules.dashDuration + rules.dashCooldown);
    now.x = body->Position().x - run->PlayerTargetX;

    Road pace{.speed = run->GlobalMoveSpeed()};
    if (float dash = run->SpeedMultiplier(DashSpeedKey); dash > 0) pace.speed /= dash;
    for (auto& active : run->PowerUps().GetActivePowerUps())
        if (auto* overclock = dynamic_cast<OverclockPowerUpSO*>(active.powerUp.get())) {
            pace.speed /= overclock->speedMultiplier;
            pace.overclock = overclock->speedMultiplier;
            pace.overclockLeft = active.timer;
        }
    if (float pushed = run->SpeedMultiplier(PushSpeedKey); pushed > 1) {
        pace.speed /= pushed;
        now.pushSpeed = UsualPush;
        now.push = PushTime * std::min(1.f, (pushed - 1) * pace.speed / UsualPush);
    }
    Road road = Look(feet - Vec2{now.x, 0}, pace);
    if (now.grounded) for (auto& s : road.surfaces) if (std::abs(s.HeightAt(now.x, 0)) < FeetDoubt) now.on = &s;
    const Collider* ground = now.on ? now.on->collider.get() : nullptr;
    if (std::exchange(_ground, ground) != ground) _groundSince = Time::time;
    now.since = float(_groundSince - Time::time);

    // Who overclocks is shielded, and who has just dashed has chosen to be in a hurry.
    if (measures && pace.overclock == 1 && now.push <= 0 && now.dashCooldown <= 0) {
        Foresight::Fate fate;
        if (Foresight(road, rules, size, Margins.back(), false).FindFate(now, fate) && !(fate.threat && !fate.threat->who)) {
            float ahead = fate.threat ? fate.threat->box.x : pace.speed * fate.met;
            Measure(fate.threat ? fate.threat->who : nullptr, ahead, fate.lastMove, pace.speed - (fate.threat ? fate.threat->drift : 0));
        }
    }

    Move move = Move::None;
    int furthest = -1;
    for (float margin : Margins) {                        // careful where there is room, bold where there is none
        Foresight foresight(road, rules, size, margin, run->collapseChaser.Gap() < TooClose);
        if (foresight.Find(now, move)) break;
        if (foresight.furthest > furthest) { furthest = foresight.furthest; move = foresight.best; }
    }
    double arrives = Time::time + SwipeTime;
    switch (move) {
        case Move::None: return;
        case Move::Jump:
            finger.Swipe({0, 1});
            if (!now.grounded && now.coyote <= SwipeTime) _airJumps--;
            return;
        case Move::Drop:
            finger.Swipe({0, -1});
            if (now.grounded) _slideStart = arrives;
            else _dropped = true;
            return;
        case Move::Dash:
            finger.Swipe({1, 0});
            _dashStart = arrives;
            return;
    }
}

void Runner::Measure(const GameObject* threat, float ahead, float lastMove, float speed) {
    auto& run = *GameplayManager::Instance;
    float at = float(run.scrollService->Distance()) + ahead, hidden = ahead - (ViewEdgeX(*RunCamera(), 1) - run.PlayerTargetX);
    bool same = threat ? threat == _threat : !_threat && std::abs(at - _threatAt) < SameHole;
    if (!same) {
        if (_warning.seconds < shortest.seconds) shortest = _warning;
        auto* piece = run.levelGenerator->GetSegmentForPosition({run.PlayerTargetX + ahead, 0});
        _warning = {-Infinity, threat ? threat->name : "hole", piece ? piece->gameObject->name : "", run.GlobalMoveSpeed()};
    }
    if (!same || hidden > 0) _seen = Time::time + hidden / speed;
    _threat = threat;
    _threatAt = at;
    _warning.seconds = std::max(_warning.seconds, float(Time::time + lastMove - _seen));
}
