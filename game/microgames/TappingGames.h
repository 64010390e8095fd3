// Hacks that are won by tapping.
#pragma once
#include "game/microgames/IMicroGame.h"

class RapidMashConfigSO final : public Asset {
public:
    float maxTime = 1.05f;
    int fewest = 4, most = 7;                             // taps, both included
    void Describe(Fields& f);
};

class RapidMash final : public IConfigurableMicroGame<RapidMashConfigSO> {
public:
    static constexpr const char* ID = "rapid_mash";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Mash"; }
    std::string GetInstruction() const override;
    std::string GetExtra() const override;
    int GetStepCurrent() const override { return taps; }
    int GetStepTotal() const override { return target; }
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
protected:
    void Begin(SeededRandom& rng) override;
    void Tap() override { if (++taps >= target) Finish(true); }
    bool WinsAtLimit() const override { return taps >= target; }
private:
    int taps = 0, target = 0;
};

class SymbolTapConfigSO final : public Asset {
public:
    float maxTime = 1.1f;
    std::vector<std::string> pool{"A", "B", "C", "D", "E"};
    void Describe(Fields& f);
};

// Any tap wins while the symbol is there.
class SymbolTap final : public IConfigurableMicroGame<SymbolTapConfigSO> {
public:
    static constexpr const char* ID = "symbol_tap";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Rune"; }
    std::string GetInstruction() const override;
    std::string GetExtra() const override;                // names all symbols of the pool
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
protected:
    void Begin(SeededRandom& rng) override;
    void Tap() override { Finish(true); }
private:
    const std::vector<std::string>& Pool() const;
    std::string target;
};

class BinaryGateConfigSO final : public Asset {
public:
    float maxTime = 2.2f;
    int maxValueExclusive = 8;                            // it is the limit for the number that is asked for
    void Describe(Fields& f);
};

// Each tap lights the next bit; a swipe down puts them out, and one to the right says that the number is right.
class BinaryGate final : public IConfigurableMicroGame<BinaryGateConfigSO> {
public:
    static constexpr const char* ID = "binary_gate";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Binary"; }
    std::string GetInstruction() const override;
    std::string GetExtra() const override;                // says what each gesture does
    bool NeedsExtra() const override { return current != target; }
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
protected:
    void Begin(SeededRandom& rng) override;
    void Tap() override { if (current < target) current = current * 2 + 1; }
    void Swipe(Vec2 direction) override;
private:
    int target = 0, current = 0;                          // both are rows of lit bits: 0, 1, 3, 7 ...
};
