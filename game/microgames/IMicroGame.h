// A hack: a game of a few seconds that stops the run, played with taps and swipes. It contains only the rules: the
// MicroGameManager runs it, and the MicroGameScreen reads its state every frame.
#pragma once
#include "engine/base/random.h"
#include "engine/scene/assets.h"
#include <optional>

class MicroGameUIProfile;

// What the screen's bar shows. Steps: how many of them are done.
ENUM(MicroGameProgressMode, None, Linear01, Countdown, Steps)

// What a game looks like, so that nobody has to read to play it.
struct MicroGamePicture {
    enum class Sign { None, Up, Down, Right, Left, AnyWay, Tap, Hold, LetGo };
    static constexpr Sign Ways[] = {Sign::Up, Sign::Down, Sign::Right, Sign::Left};
    struct Step {
        bool lit = false;
        Sign sign = Sign::None;                           // an arrow on the picture
        std::string letter;
        std::optional<Color> color;                       // the picture's own colour, while it is lit
    };
    Sign finger = Sign::None;                             // what the player should do. None means that he watches
    bool now = true;                                      // false: the player should still wait
    int steps = 0;                                        // it doesn't change during a game
};

class IMicroGame {
public:
    static constexpr double TimeToSee = 0.4;              // seconds in which nobody can have understood it: touches are still meant for the run
    virtual ~IMicroGame() = default;
    virtual const char* Id() const = 0;                   // the id in the catalogue
    virtual const char* DisplayName() const = 0;          // a name for developers
    virtual float MaxTime() const = 0;                    // seconds
    bool IsFinished() const { return finished; }
    bool Success() const { return success; }
    // Whether a touch that began then, in unscaled time, was for this game. Earlier ones were still for the run.
    bool IsMeant(double touched) const { return touched >= startedAt + TimeToSee; }
    void OnHidden();                                      // in each frame of a pause: touches that begin there aren't meant either

    // ---- playing; a finished game ignores these ----
    void StartGame(int seed);
    void Tick(float unscaledDeltaTime);
    // A finger comes down: its tap or swipe is reported when it is lifted. false: the system has taken the finger over.
    void OnPress(bool isDown) { if (!finished) Press(isDown); }
    void OnTap(float ago = 0) {                           // `ago` is the time in seconds since the finger came down
        if (finished) return;
        Rewind(ago);
        Tap();
    }
    void OnSwipe(Vec2 direction) { if (!finished) Swipe(direction); }
    void Cancel() { if (!finished) Finish(false); }

    // ---- what the screen shows ----
    virtual const MicroGameUIProfile* UIProfile() const { return nullptr; }
    virtual std::string GetInstruction() const = 0;
    virtual std::string GetExtra() const { return ""; }   // a second, smaller line
    virtual bool NeedsExtra() const { return false; }     // when true, the second line is shown even without a profile
    virtual MicroGameProgressMode GetProgressMode() const { return MicroGameProgressMode::Countdown; }
    virtual float GetProgress01() const;                  // from 0 to 1. The progress mode says what it means
    float TimeLeft01() const { return 1 - Clamp01(timer / MaxTime()); }
    virtual int GetStepCurrent() const { return 0; }
    virtual int GetStepTotal() const { return 0; }
    virtual MicroGamePicture GetPicture() const = 0;
    virtual MicroGamePicture::Step GetStep(int) const { return {}; }
    int StepsDone() const;                                // 0 while the player should only watch: the steps that are lit then aren't his

protected:
    virtual void Begin(SeededRandom& rng) = 0;            // resets everything for a new game
    virtual void Step(float) {}                           // this is also called in the frame in which the time runs out
    virtual void Rewind(float) {}                         // goes back to the state that the player saw when he touched
    virtual void Press(bool /*isDown*/) {}
    virtual void Tap() {}
    virtual void Swipe(Vec2) {}
    virtual bool WinsAtLimit() const { return false; }
    void Finish(bool ok) { finished = true; success = ok; }
    float timer = 0;
private:
    bool finished = false, success = false;
    double startedAt = 0;
};

// A game whose tuning is an asset. Without the asset, its defaults apply.
template <class TConfig> class IConfigurableMicroGame : public IMicroGame {
public:
    using Config = TConfig;
    virtual void ApplyConfig(TConfig* cfg, MicroGameUIProfile*) { _cfg = cfg; }
    float MaxTime() const override {
        if constexpr (requires(TConfig c) { c.maxTime; }) return Tuning().maxTime;
        else return Tuning().totalTime;
    }
protected:
    const TConfig& Tuning() const {
        static const TConfig defaults;
        return _cfg ? *_cfg : defaults;
    }
    Ref<TConfig> _cfg;
};

// A direction as a number: 0 up, 1 down, 2 right, 3 left. A diagonal counts as up or down.
inline int WayOf(Vec2 d) { return std::abs(d.x) > std::abs(d.y) ? (d.x > 0 ? 2 : 3) : d.y > 0 ? 0 : 1; }
