// Hacks that are won by swiping.
#pragma once
#include "game/microgames/IMicroGame.h"

class QuickSwipeQTEConfigSO final : public Asset {
public:
    float maxTime = 0.9f;
    void Describe(Fields& f);
};

// One swipe in the direction it names; others are ignored.
class QuickSwipeQTE final : public IConfigurableMicroGame<QuickSwipeQTEConfigSO> {
public:
    static constexpr const char* ID = "quick_swipe";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Swipe"; }
    std::string GetInstruction() const override;
    MicroGamePicture GetPicture() const override;
protected:
    void Begin(SeededRandom& rng) override { way = rng.Next(4); }
    void Swipe(Vec2 direction) override;
private:
    int way = 0;
};

class GestureTraceLiteConfigSO final : public Asset {
public:
    float maxTime = 1.4f;
    void Describe(Fields& f);
};

// The same task as QuickSwipeQTE, but shown as a trace to follow.
class GestureTraceLite final : public IConfigurableMicroGame<GestureTraceLiteConfigSO> {
public:
    static constexpr const char* ID = "gesture_trace";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Trace"; }
    std::string GetInstruction() const override;
    MicroGamePicture GetPicture() const override;
protected:
    void Begin(SeededRandom& rng) override { patternIndex = rng.Next(4); }
    void Swipe(Vec2 direction) override { if (WayOf(direction) == patternIndex) Finish(true); }
private:
    int patternIndex = 0;
};

class PathConnectConfigSO final : public Asset {
public:
    float maxTime = 1.3f;
    int totalNodes = 3;
    void Describe(Fields& f);
};

// Each swipe, in any direction, reaches the next node.
class PathConnect final : public IConfigurableMicroGame<PathConnectConfigSO> {
public:
    static constexpr const char* ID = "path_connect";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Path"; }
    std::string GetInstruction() const override;
    std::string GetExtra() const override;
    int GetStepCurrent() const override { return nodesVisited; }
    int GetStepTotal() const override { return std::max(1, Tuning().totalNodes); }
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
protected:
    void Begin(SeededRandom&) override { nodesVisited = 0; }
    void Swipe(Vec2) override { if (++nodesVisited >= GetStepTotal()) Finish(true); }
private:
    int nodesVisited = 0;
};
