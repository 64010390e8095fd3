// Hacks that show something first, and then ask for it.
#pragma once
#include "game/microgames/IMicroGame.h"

// Shows one step after the other, then asks for them. Answers count as soon as the last one has been seen: players who know the hack don't wait.
template <class TConfig> class MemoryGame : public IConfigurableMicroGame<TConfig> {
public:
    MicroGameProgressMode GetProgressMode() const override { return MicroGameProgressMode::Linear01; }
    int GetStepCurrent() const override { return index; }
protected:
    void Restart() {
        shown = index = 0;
        phaseTimer = 0;
    }
    void Step(float deltaTime) override {
        phaseTimer += deltaTime;
        if (!IsShowing() || phaseTimer < ShowPhaseTime()) return;
        phaseTimer = 0;
        shown++;
    }
    void Answered() { if (++index >= this->GetStepTotal()) this->Finish(true); }
    virtual float ShowPhaseTime() const { return this->Tuning().showPhaseTime; }
    bool IsShowing() const { return shown < this->GetStepTotal(); }
    bool IsAsking() const { return !IsShowing() || index > 0; }   // also once the player has begun by himself
    bool CanAnswer() const { return !IsShowing() || (shown == this->GetStepTotal() - 1 && phaseTimer >= TimeToRead); }
    bool IsUnaware() const { return IsShowing() || (index == 0 && phaseTimer < TimeToNotice); }   // what is wrong then isn't meant as an answer
    bool IsSeen(int step) const { return IsShowing() && step <= shown; }   // those that were shown stay, for players who look up late
    bool IsLit(int step) const { return IsAsking() ? step < index : IsSeen(step); }
    int index = 0;                                        // the number of steps that are answered
private:
    static constexpr float TimeToRead = 0.25f;            // seconds after which the last step has been seen
    static constexpr float TimeToNotice = 0.5f;           // seconds until nobody answers any more without having seen that he is asked
    int shown = 0;                                        // the number of steps whose time is over
    float phaseTimer = 0;                                 // since the last of them, or the first began
};

class SequenceMemoryConfigSO final : public Asset {
public:
    int length = 2;
    float showPhaseTime = 0.3f;                           // for each arrow
    float totalTime = 2.4f;                               // for both phases
    void Describe(Fields& f);
};

// Arrows, to be repeated with swipes. A wrong one loses.
class SequenceMemory final : public MemoryGame<SequenceMemoryConfigSO> {
public:
    static constexpr const char* ID = "sequence_memory";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "Seq"; }
    std::string GetInstruction() const override;
    std::string GetExtra() const override;                // names the arrows until the player has to repeat them
    int GetStepTotal() const override { return int(seq.size()); }
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
protected:
    void Begin(SeededRandom& rng) override;
    void Swipe(Vec2 direction) override;
private:
    std::vector<int> seq;                                 // directions, see WayOf
};

class ColorMatchBlinkConfigSO final : public Asset {
public:
    int sequenceLength = 3;
    std::vector<Color> palette;                           // without colours, these are red, green and blue
    float showPhaseTime = 0.35f, totalTime = 3;
    Ref<MicroGameUIProfile> overrideProfile;
    void Describe(Fields& f);
};

// A series of colours, to be answered with the same number of taps.
class ColorMatchBlink final : public MemoryGame<ColorMatchBlinkConfigSO> {
public:
    static constexpr const char* ID = "color_blink";
    const char* Id() const override { return ID; }
    const char* DisplayName() const override { return "ColorBlink"; }
    void ApplyConfig(ColorMatchBlinkConfigSO* cfg, MicroGameUIProfile* profileFromCatalog) override;
    float MaxTime() const override { return std::max(Tuning().totalTime, 0.2f); }
    const MicroGameUIProfile* UIProfile() const override;
    std::string GetInstruction() const override;
    std::string GetExtra() const override;                // the colours' initials
    int GetStepTotal() const override { return int(seq.size()); }
    MicroGamePicture GetPicture() const override;
    MicroGamePicture::Step GetStep(int i) const override;
protected:
    void Begin(SeededRandom& rng) override;
    void Tap() override { if (CanAnswer()) Answered(); }
    float ShowPhaseTime() const override { return std::max(Tuning().showPhaseTime, 0.01f); }
private:
    Ref<MicroGameUIProfile> catalogProfile;
    std::vector<Color> seq;
};
