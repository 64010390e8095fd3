#include "tests/playtest/foresight.h"
#include "engine/physics/physics.h"
#include "game/core/ITutorial.h"
#include "game/core/ServiceLocator.h"
#include "game/hazards/LaserObstacle.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerController.h"

namespace {
constexpr float DashDoubt = 0.15f;                        // seconds by which a dash may end later than thought
constexpr float RushDoubt = 0.5f;                         // units that it may have carried less far, or farther
constexpr float FallDoubt = 0.25f;                        // units that a fall may have gone deeper when a dash ends it
constexpr float MayTurn = 0.25f;                          // seconds in which a flier may have turned round
constexpr float MayBurn = 0.08f;                          // seconds by which a beam may light up sooner or go out later

constexpr std::array<Move, 4> Moves = {Move::None, Move::Jump, Move::Drop, Move::Dash};
constexpr std::array<Move, 4> HurriedMoves = {Move::Dash, Move::None, Move::Jump, Move::Drop};
}

uint64_t Stance::Key(int step) const {
    auto part = [](float v, float grain, int bits) { return uint64_t(int64_t(std::lround(v / grain)) & ((1 << bits) - 1)); };
    return uint64_t(step) | part(y, 0.1f, 11) << 8 | part(speedY, 0.8f, 8) << 19 | part(slide, 0.1f, 4) << 27 | part(dash, 0.1f, 4) << 31
        | part(dashCooldown, 0.1f, 5) << 35 | part(x, 0.1f, 5) << 40 | uint64_t(grounded) << 45 | uint64_t(dropped) << 46 | uint64_t(airJumps) << 47
        | part(rush, 0.2f, 6) << 49 | part(push, 0.2f, 2) << 55 | uint64_t(gravity < 1) << 57;
}

Foresight::Foresight(const Road& road, const PlayerPhysicsConfigSO& rules, Vec2 size, const Caution& caution)
    : _road(road), _rules(rules), _size(size), _caution(caution),
      _gravity(rules.gravityScale * std::abs(Physics::gravity.y) * GameplayModifierManager::Multiplier(GameplayModifierType::GravityMultiplier)),
      _jumpForce(rules.jumpForce * GameplayModifierManager::Multiplier(GameplayModifierType::JumpForceMultiplier)),
      _lessons(ServiceLocator::Get<ITutorial>()), _canJumpInAir(!GameplayModifierManager::Active(GameplayModifierType::NoDoubleJump)),
      _canDash(!GameplayModifierManager::Active(GameplayModifierType::NoDash)) {}

bool Foresight::FindDanger(const Stance& now, Danger& danger) {
    danger = {};
    Stance body = now;
    bool lives = true;
    for (int step = 0; lives && float(step) * StepTime < Road::Horizon; step++) {
        danger.idle.push_back(body);
        if (body.grounded) danger.met = float(step) * StepTime;
        lives = Advance(body, step);
    }
    if (lives) return false;
    danger.threat = _hurtBy;
    if (danger.threat) danger.met = float(danger.idle.size() - 1) * StepTime;
    return true;
}

Foresight::Window Foresight::FindWindow(const Danger& danger, Move move, int simple, int widest) {
    Window window{.move = move};
    for (int step = int(danger.idle.size()); step-- > 0 && window.Width() < widest;) {
        Stance body = danger.idle[size_t(step)];
        bool saves = Do(body, move);
        for (int i = 0; saves && i < simple; i++) saves = Advance(body, step + i);
        saves = saves && Survives(body, step + simple);
        if (!saves && window.to >= 0) break;
        if (!saves) continue;
        window.to = std::max(window.to, step);
        window.from = step;
    }
    return window;
}

bool Foresight::Live(const Stance& from, int step, Move* first) {
    if (step * StepTime >= Road::Horizon) return true;
    if (!_seen.insert(from.Key(step)).second) return false;
    for (Move move : first && _caution.isHurried ? HurriedMoves : Moves) {
        if (!Allowed(from, move)) continue;
        if (first) _first = move;
        Stance body = from;
        int alive = 0;
        for (; alive < StepsPerMove; alive++) {
            if (alive == _caution.stepsToSwipe) {
                const bool slides = body.slide > 0;
                Do(body, move);
                const float time = StepTime * float(step + alive);
                if (slides && move == Move::Jump && IsHurt(body, Room(body, time), time)) break;   // it stands up under what it slides under
            }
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

bool Foresight::Allowed(const Stance& b, Move move) const {
    if (_lessons && !IsLearned(b, move)) return false;
    switch (move) {
        case Move::None: return true;
        case Move::Jump: return b.grounded || b.coyote > 0 || (b.airJumps > 0 && _canJumpInAir && b.speedY <= _jumpForce);
        case Move::Drop: return b.grounded ? b.slide <= _rules.slideDuration - _rules.slideCooldown : !b.dropped;
        case Move::Dash: return _canDash && b.dash <= 0 && b.dashCooldown <= 0 && b.slide <= 0;   // it would stand up under what it slides under
    }
    return false;
}

bool Foresight::IsLearned(const Stance& b, Move move) const {
    using Action = TutorialDismissAction;
    if (move == Move::Jump && !b.grounded && b.coyote <= 0 && _lessons->IsAbilityLocked(TutorialAbilityUnlock::DoubleJump)) return false;
    Action action = move == Move::Jump ? Action::Jump : move == Move::Dash ? Action::Dash : b.grounded ? Action::Slide : Action::DownDash;
    return move == Move::None || !_lessons->IsActionLocked(action);
}

bool Foresight::Do(Stance& b, Move move) const {
    if (!Allowed(b, move)) return false;
    if (move == Move::Jump) {
        if (!b.grounded && b.coyote <= 0) b.airJumps--;
        b.speedY = _jumpForce;
        b.grounded = false;
        b.coyote = b.slide = b.dash = 0;
    } else if (move == Move::Drop) {
        b.dash = 0;
        if (b.grounded) b.slide = _rules.slideDuration;
        else {
            b.speedY = -std::min(_rules.jumpForce * _rules.downDashForceMultiplier, _rules.MaxFallSpeed());
            b.dropped = true;
        }
    } else if (move == Move::Dash) {
        b.dash = _rules.dashDuration;
        b.dashCooldown = _rules.dashDuration + _rules.dashCooldown;
        if (!b.grounded && b.speedY <= 0) b.y -= FallDoubt * _caution.doubt;
        b.speedY = b.slide = 0;
    }
    return true;
}

bool Foresight::Advance(Stance& b, int step) {
    if (b.dash > 0 && _rules.dashCameraFollow) b.rush += _road.speed * (_rules.dashScrollBoostMultiplier - 1) * StepTime;
    if (b.push > 0) b.rush += b.pushSpeed * b.push / PushTime * StepTime;
    b.push = std::max(0.f, b.push - StepTime);
    float time = StepTime * float(step + 1), roadX = b.x + b.rush + _road.Way(time);
    const Road::Surface* surface = nullptr;
    b.slide = std::max(0.f, b.slide - StepTime);
    b.dashCooldown = std::max(0.f, b.dashCooldown - StepTime);
    if (b.dash > 0) b.x = std::min(b.x + _rules.dashDistance * StepTime / _rules.dashDuration * 2, _rules.dashMaxOffsetFromTargetX);

    if (b.grounded) {
        float ground = _road.GroundBelow(roadX, b.y + 0.5f, _caution.margin, time, surface);
        if (surface && surface != b.on && ground > b.y + 0.1f) ground = _road.SolidBelow(roadX, b.y + 0.5f, _caution.margin);   // no sides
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
        float ground = b.speedY < 0 ? _road.GroundBelow(roadX, from + 0.05f, _caution.margin, time, surface) : -Infinity;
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

    const Rect body = Room(b, time);
    for (auto& pad : _road.pads)
        if (pad.box.Overlaps(body) && pad.box.x + Road::ColumnWidth + _road.speed * StepTime > body.x + body.width) Throw(b, pad.throws);   // it has just come
    return !IsHurt(b, body, time);
}

Rect Foresight::Room(const Stance& b, float time) const {
    float width = _size.x, height = _size.y;
    if (b.slide > 0) {
        width *= _rules.slideColliderWidthMult;
        height *= 0.5f + _rules.slideColliderHeightMult / 2 - _rules.slideColliderOffsetDownMult;
    }
    float below = b.dash > 0 && !b.grounded ? FallDoubt * _caution.doubt : 0;
    float doubt = _caution.margin + (b.rush > 0 ? RushDoubt * _caution.doubt : 0);
    return {b.x + b.rush + _road.Way(time) - width / 2 - doubt, b.y - below, width + 2 * doubt, height + below + std::min(_caution.margin, 0.1f)};
}

bool Foresight::IsHurt(const Stance& b, const Rect& body, float time) {
    const float dashDoubt = DashDoubt * _caution.doubt;
    const bool rushes = b.dropped || b.dash > 0 || b.dashCooldown > _rules.dashCooldown - dashDoubt;
    auto hurts = [&](const Road::Hazard& hazard) {
        if (hazard.onlyForDash && !rushes) return false;
        if (hazard.onlyWithoutDash && (b.dropped || b.dash > dashDoubt)) return false;
        if (hazard.laser && !hazard.laser->BurnsIn(time - MayBurn) && !hazard.laser->BurnsIn(time + MayBurn)) return false;
        Rect box = hazard.box;
        const float turn = hazard.object ? std::abs(hazard.drift) * MayTurn * _caution.doubt : 0;   // shots don't turn round
        const Vec2 moved = hazard.path.At(time);
        box.x += moved.x + hazard.drift * time - turn;
        box.y += moved.y;
        box.width += 2 * turn;
        _hurtBy = &hazard;
        return box.Overlaps(body);
    };
    return std::ranges::any_of(_road.hazards, hurts) || (_caution.avoidsPickups && std::ranges::any_of(_road.pickups, hurts));
}

void Foresight::StandOn(Stance& b, const Road::Surface* surface, float time) {
    b.on = surface;
    b.since = time;
    b.gravity = surface ? surface->gravity : 1;
    if (surface) Throw(b, surface->throws);
}

void Foresight::Throw(Stance& b, Vec2 speed) {
    if (speed.x != 0) { b.push = PushTime; b.pushSpeed = speed.x; }
    if (speed.y <= 0) return;
    b.speedY = speed.y;
    b.grounded = b.dropped = false;
    b.coyote = b.slide = b.dash = 0;
    b.on = nullptr;
}
