#include "game/microgames/TimingGames.h"
#include "engine/base/format.h"
#include "game/core/calls.h"

using Sign = MicroGamePicture::Sign;

void HackTimingGameConfigSO::Describe(Fields& f) { FIELDS(maxTime, baseSpeed, speedRandomFactorMin, speedRandomFactorMax, midRange, possibleSpans); }
ASSET(HackTimingGameConfigSO)
void HoldReleaseChargeConfigSO::Describe(Fields& f) { FIELDS(maxTime, oscillationSpeed, successThreshold); }
ASSET(HoldReleaseChargeConfigSO)

// ---- the marker and the zone ----

void HackTimingGame::Begin(SeededRandom& rng) {
    const HackTimingGameConfigSO& tuning = Tuning();
    auto between = [&](float low, float high) { return Lerp(low, high, float(rng.Next())); };
    position = between(0, 1);
    direction = rng.Next() < 0.5 ? 1 : -1;
    speed = tuning.baseSpeed * between(tuning.speedRandomFactorMin, tuning.speedRandomFactorMax);

    // Without an asset of its own the zone lies closer to the middle, and is more often the wider one.
    Vec2 middle = _cfg ? tuning.midRange : Vec2{0.45f, 0.55f};
    float span = rng.Next() < 0.3 ? 0.08f : 0.1f;
    if (_cfg && !tuning.possibleSpans.empty()) span = tuning.possibleSpans[size_t(rng.Next(int(tuning.possibleSpans.size())))];
    float center = between(middle.x, middle.y);
    successMin = Clamp01(center - span / 2);
    successMax = Clamp01(center + span / 2);
}

void HackTimingGame::Step(float deltaTime) {
    position += direction * speed * deltaTime;
    if (position >= 1) { position = 1; direction = -1; }
    else if (position <= 0) { position = 0; direction = 1; }
}

// The marker may have turned back since.
void HackTimingGame::Rewind(float time) {
    position = PingPong((direction > 0 ? position : 2 - position) - speed * time, 1);
}

std::string HackTimingGame::GetInstruction() const { return Localize("HACK_TIMING", "Tap while marker is in the green zone"); }
std::string HackTimingGame::GetExtra() const { return Format("{0:0.00}-{1:0.00}", successMin, successMax); }
MicroGamePicture HackTimingGame::GetPicture() const { return {.finger = Sign::Tap, .now = IsInZone()}; }

bool HackTimingGame::TryGetZone(float& min, float& max) const {
    min = successMin;
    max = successMax;
    return true;
}

// ---- the charge ----

void HoldReleaseCharge::Begin(SeededRandom&) {
    value = 0;
    holding = false;
    pressedAt = Never;
}

void HoldReleaseCharge::Step(float) { value = PingPong(timer * Tuning().oscillationSpeed, 1); }

void HoldReleaseCharge::Tap() {
    if (holding) Finish(IsCharged());
    holding = true;
    pressedAt = Never;
}

// A thumb may drift while it holds, or slide off as it lets go.
void HoldReleaseCharge::Swipe(Vec2) {
    if (CanLetGo() && IsCharged()) Finish(true);
    pressedAt = Never;
}

std::string HoldReleaseCharge::GetInstruction() const { return Localize("HACK_CHARGE", "Hold & Release"); }

MicroGamePicture HoldReleaseCharge::GetPicture() const { return {.finger = CanLetGo() && IsCharged() ? Sign::LetGo : Sign::Hold, .steps = 2}; }
MicroGamePicture::Step HoldReleaseCharge::GetStep(int i) const { return {.lit = i == 0 ? IsHeld() : Success()}; }

bool HoldReleaseCharge::TryGetZone(float& min, float& max) const {
    min = Tuning().successThreshold;
    max = 1;
    return true;
}
