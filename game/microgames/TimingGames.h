// Hacks in which the right moment counts.
#pragma once
#include "game/microgames/IMicroGame.h"

class ISuccessZoneProvider {                              // its bar shows where a tap wins
public:
    virtual ~ISuccessZoneProvider() = default;
    virtual bool TryGetZone(float& min, float& max) const = 0;   // both are from 0 to 1
};

class HackTimingGameConfigSO final : public Asset {
public:
    float maxTime = 2.5f;
    float baseSpeed = 1.4f;                               // the speed of the marker, in bars a second
    float speedRandomFactorMin = 0.9f, speedRandomFactorMax = 1.2f;
    Vec2 midRange{0.35f, 0.65f};                          // where the middle of the zone may lie
    std::vector<float> possibleSpans{0.08f, 0.1f};        // widths that the zone may have
    void Describe(Fields& f);
};

// A marker runs to and fro: tap while it is in the zone. The first tap decides.
class HackTimingGame final : public IConfigurableMicroGame<HackTimingGameConfigSO>, public ISuccessZoneProvider {
public:
    static constexpr const char* ID = "hack_timing";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Hack"; }
    std::string GetInstruction() const override;
    std::string GetExtra() const override;
    MicroGameProgressMode GetProgressMode() const override { return MicroGameProgressMode::Linear01; }
    float GetProgress01() const override { return position; }
    MicroGamePicture GetPicture() const override;
    bool TryGetZone(float& min, float& max) const override;
protected:
    void Begin(SeededRandom& rng) override;
    void Step(float deltaTime) override;
    void Rewind(float time) override;
    void Tap() override { Finish(IsInZone()); }
private:
    bool IsInZone() const { return successMin <= position && position <= successMax; }
    float position = 0, direction = 1, speed = 0, successMin = 0, successMax = 0;
};

class HoldReleaseChargeConfigSO final : public Asset {
public:
    float maxTime = 2.5f;
    float oscillationSpeed = 1.2f;                        // in bars a second
    float successThreshold = 0.9f;
    void Describe(Fields& f);
};

// A charge rises and falls: one tap takes hold of it, the next lets go, and that one must come near the top.
class HoldReleaseCharge final : public IConfigurableMicroGame<HoldReleaseChargeConfigSO>, public ISuccessZoneProvider {
public:
    static constexpr const char* ID = "hold_release";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Charge"; }
    std::string GetInstruction() const override;
    MicroGameProgressMode GetProgressMode() const override { return MicroGameProgressMode::Linear01; }
    float GetProgress01() const override { return value; }
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
    bool TryGetZone(float& min, float& max) const override;
protected:
    void Begin(SeededRandom&) override;
    void Step(float) override;
    void Press(bool isDown) override { pressedAt = isDown ? timer : Never; }
    void Rewind(float time) override { holding |= time > LongTouch; }   // after a long touch, lifting the finger is the release
    void Tap() override;
    void Swipe(Vec2) override;
private:
    static constexpr float LongTouch = 0.35f, Never = Infinity;   // seconds
    bool IsHeld() const { return holding || pressedAt <= timer; }
    bool CanLetGo() const { return holding || timer - pressedAt > LongTouch; }
    bool IsCharged() const { return value >= Tuning().successThreshold; }
    float value = 0, pressedAt = Never;                   // pressedAt: by the timer, if a finger is down
    bool holding = false;
};
