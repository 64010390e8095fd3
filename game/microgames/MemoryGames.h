// Hacks that show something first, and then ask for it.
#pragma once
#include "game/microgames/IMicroGame.h"

// Counts the steps while they are shown, then the player's answers.
template <class TConfig> class MemoryGame : public IConfigurableMicroGame<TConfig> {
public:
    MicroGameProgressMode GetProgressMode() const override { return MicroGameProgressMode::Linear01; }
    int GetStepCurrent() const override { return inputPhase ? index : 0; }
protected:
    void Restart() {
        inputPhase = false;
        index = 0;
        phaseTimer = 0;
    }
    void Step(float deltaTime) override {
        phaseTimer += deltaTime;
        if (inputPhase || phaseTimer < ShowPhaseTime()) return;
        phaseTimer = 0;
        if (++index < this->GetStepTotal()) return;
        index = 0;
        inputPhase = true;
    }
    void Answered() { if (++index >= this->GetStepTotal()) this->Finish(true); }
    virtual float ShowPhaseTime() const { return this->Tuning().showPhaseTime; }
    bool IsJustAsked() const { return inputPhase && phaseTimer < TimeToNotice; }
    bool IsLit(int step) const { return step < index + !inputPhase; }   // those that were shown stay lit, for players who look up late
    bool inputPhase = false;
    int index = 0;                                        // the number of the step that is shown or answered next
private:
    static constexpr float TimeToNotice = 0.5f;              // seconds until nobody answers any more without having seen that he is asked
    float phaseTimer = 0;                                 // since the last step was shown, or since the player is asked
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
    void Tap() override { if (inputPhase) Answered(); }
    float ShowPhaseTime() const override { return std::max(Tuning().showPhaseTime, 0.01f); }
private:
    Ref<MicroGameUIProfile> catalogProfile;
    std::vector<Color> seq;
};
