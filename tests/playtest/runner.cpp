#include "tests/playtest/runner.h"
#include "engine/base/time.h"
#include "engine/draw/light.h"
#include "game/core/ViewEdges.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/player/PlayerController.h"
#include "game/powerups/PowerUpManager.h"
#include "game/powerups/PowerUps.h"
#include "game/run/GameplayManager.h"
#include "game/run/SpeedController.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/foresight.h"

namespace {
constexpr float BetweenLooks = 0.049f;                    // seconds, to the nearest frame. A little below 0.05, or a phone with 30 frames a second would get only 15 looks
constexpr float Doubt = 0.1f;                             // of a frame, as their usual length is a guess
constexpr float Smoothing = 0.1f;                         // weight of the newest frame in their usual length
constexpr float UsualPush = 16;                           // units per second
constexpr float FeetDoubt = 0.2f;                         // units between feet and what they stand on
constexpr std::array<float, 3> Margins = {0.35f, 0.15f, 0.02f};   // units to keep from hazards and edges, where there is room
constexpr float TooClose = 9;                             // units between the player and the wall behind that leave time for a dash
constexpr float SameHole = 1;                             // units by which its edge may seem to move
constexpr float Bright = 0.5f;                            // of daylight: a danger counts as seen
constexpr float EyeLevel = 1.5f;                          // units above the feet: where something tall must be lit

// How much light there is, from 0 to that of the day.
float BrightnessAt(Vec2 place) {
    float sum = 0;
    for (Light* light : FindAll<Light>()) {
        const float away = InverseLerp(light->innerRadius, light->outerRadius, Length(light->gameObject->Position().xy() - place));
        sum += light->intensity * (light->lightType == LightType::Global ? 1 : 1 - away * away * (3 - 2 * away));
    }
    return sum;
}

// From the decision until the game learns of it, in the first frame after the finger was lifted.
float SecondsToSwipe(float picture, float frame) { return picture * std::floor(float(Finger::SwipeSeconds) / picture + Doubt) + frame; }
}

void Runner::Step(Finger& finger, double seconds) {
    auto* run = GameplayManager::Instance.get();
    auto* player = run ? run->GetPlayer() : nullptr;
    const float picture = std::min(float(seconds), Time::maxDeltaTime);   // while the phone hangs, the game waits
    _picture = Lerp(_picture, picture, Smoothing);
    _frame = Lerp(_frame, Time::unscaledDeltaTime, Smoothing);
    if (!player || !run->AllowsPlayerInput() || player->IsRunOutActive() || Time::timeScale == 0) return;
    if (player->IsGrounded()) { _airJumps = 1; _dropped = false; _leftGround = Time::time; }
    if (finger.Busy() || !_rest.Pass(picture)) return;
    _rest.Begin(BetweenLooks);

    const auto* physics = player->FindComponent<PlayerController>()->PhysicsConfigAsset();
    if (!physics) return;                                 // it can't foresee where a move leads
    const PlayerPhysicsConfigSO& rules = *physics;
    auto* body = player->FindComponent<Body>();
    auto* capsule = player->FindComponent<CapsuleCollider>();
    Vec2 size = player->State() == PlayerState::Sliding ? _size : _size = capsule->size;
    Vec2 feet = body->Position() + capsule->offset - Vec2{0, capsule->size.y / 2};

    Sight sight{.rules = rules, .size = size, .isHurried = run->collapseChaser.Gap() < TooClose, .stepsToSwipe = RoundHalfEven(SecondsToSwipe(_picture, _frame) / Foresight::StepTime)};
    Stance& now = sight.now;
    now.grounded = player->IsGrounded();
    now.speedY = now.grounded ? 0 : player->VelocityY();   // the body still has the speed of the step before the jump
    now.airJumps = _airJumps;
    now.dropped = _dropped;
    auto left = [](double since, float duration) { return std::max(0.f, float(since + duration - Time::time)); };
    if (!now.grounded && now.speedY <= 0) now.coyote = left(_leftGround, rules.coyoteTime);
    if (player->State() == PlayerState::Sliding) now.slide = left(_slideStart, rules.slideDuration);
    if (player->IsDashing()) now.dash = left(_dashStart, rules.dashDuration);
    now.dashCooldown = left(_dashStart, rules.dashDuration + rules.dashCooldown);
    now.x = body->Position().x - run->PlayerTargetX;

    Road& road = sight.road;
    road.speed = run->GlobalMoveSpeed();
    road.seesPickups = modest || _seesPickups;
    if (float dash = run->SpeedMultiplier(DashSpeedKey); dash > 0) road.speed /= dash;
    for (auto& active : run->PowerUps().GetActivePowerUps())
        if (auto* overclock = dynamic_cast<OverclockPowerUpSO*>(active.powerUp.get())) {
            road.speed /= overclock->speedMultiplier;
            road.overclock = overclock->speedMultiplier;
            road.overclockLeft = active.timer;
        }
    if (float pushed = run->SpeedMultiplier(PushSpeedKey); pushed > 1) {
        road.speed /= pushed;
        now.pushSpeed = UsualPush;
        now.push = Foresight::PushTime * std::min(1.f, (pushed - 1) * road.speed / UsualPush);
    }
    road.Look(feet - Vec2{now.x, 0});
    if (now.grounded) for (auto& s : road.surfaces) if (std::abs(s.HeightAt(now.x, 0)) < FeetDoubt) now.on = &s;
    const Collider* ground = now.on ? now.on->collider.get() : nullptr;
    if (std::exchange(_ground, ground) != ground) _groundSince = Time::time;
    now.since = float(_groundSince - Time::time);

    // An overclock shields the player, and dashes and pushes shorten the warning time through no fault of the road.
    if (measures && road.overclock == 1 && now.push <= 0 && now.dashCooldown <= 0) {
        Foresight foresight = sight.Think({.margin = Margins.back()});
        Foresight::Danger danger;
        int lastMove = -1;
        if (foresight.FindDanger(now, danger))
            for (Move move : {Move::Jump, Move::Drop, Move::Dash}) lastMove = std::max(lastMove, foresight.FindWindow(danger, move, Foresight::StepsPerMove, 1).to);
        const auto* threat = danger.threat;
        Vec2 place{road.speed * danger.met, 0};
        if (threat) place = {threat->box.x, Clamp(EyeLevel, threat->box.y, threat->box.y + threat->box.height)};
        if (lastMove >= 0 && !(threat && !threat->object))
            Measure(threat ? threat->object : nullptr, Vec2{run->PlayerTargetX, feet.y} + place, float(lastMove) * Foresight::StepTime, road.speed - (threat ? threat->drift : 0));
    }

    const Move move = Choose(sight);
    const float swipeTime = float(sight.stepsToSwipe) * Foresight::StepTime;
    double arrives = Time::time + swipeTime;
    switch (move) {
        case Move::None: return;
        case Move::Jump:
            finger.Swipe({0, 1});
            if (!now.grounded && now.coyote <= swipeTime) _airJumps--;
            return;
        case Move::Drop:
            finger.Swipe({0, -1});
            if (now.grounded) _slideStart = arrives;
            else _dropped = true;
            return;
        case Move::Dash:
            finger.Swipe({GameplayModifierManager::Active(GameplayModifierType::MirrorMode) ? -1.f : 1.f, 0});   // along the road
            _dashStart = arrives;
            return;
    }
}

Move Runner::Choose(Sight& sight) {
    Move move = Move::None;
    if (modest && sight.Think({.margin = Margins.back(), .avoidsPickups = true}).Find(sight.now, move)) return move;
    int furthest = -1;
    for (float margin : Margins) {                        // careful where there is room, bold where there is none
        Foresight foresight = sight.Think({.margin = margin, .isHurried = sight.isHurried});
        if (foresight.Find(sight.now, move)) break;
        if (foresight.furthest > furthest) { furthest = foresight.furthest; move = foresight.best; }
    }
    return move;
}

bool Runner::Sees(Vec2 place) { return place.x <= ViewEdgeX(*RunCamera(), 1) && BrightnessAt(place) >= Bright; }

void Runner::Measure(const GameObject* threat, Vec2 place, float lastMove, float speed) {
    auto& run = *GameplayManager::Instance;
    float at = float(run.scrollService->Distance()) + place.x, hidden = place.x - ViewEdgeX(*RunCamera(), 1);
    bool same = threat ? threat == _threat : !_threat && std::abs(at - _threatAt) < SameHole;
    if (!same) {
        if (_warning.seconds < shortest.seconds) shortest = _warning;
        auto* piece = run.levelGenerator->GetSegmentForPosition(place);
        _warning = {-Infinity, threat ? threat->name : "hole", piece ? piece->gameObject->name : "", run.GlobalMoveSpeed()};
    }
    if (!same || hidden > 0) _seen = Time::time + hidden / speed;
    _threat = threat;
    _threatAt = at;
    if (hidden <= 0 && !Sees(place)) {                    // as if it lit up now
        _seen = Time::time;
        _warning.seconds = -Infinity;
    }
    _warning.seconds = std::max(_warning.seconds, float(Time::time + lastMove - _seen));
}
