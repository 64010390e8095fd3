// Stops the run for a hack, lets the player play it, and reports the result to the caller.
//
//     MicroGameManager::Instance->Launch("hack_timing", [](const IMicroGame& game) { if (game.Success()) ... });
#pragma once
#include "engine/base/event.h"
#include "engine/base/time.h"
#include "game/microgames/MicroGameCatalogSO.h"
#include "game/player/PlayerInputHandler.h"

struct RunResult;

class MicroGameManager final : public Component {
public:
    using OnFinish = std::function<void(const IMicroGame&)>;   // called after time has resumed and the screen has closed
    static inline Ref<MicroGameManager> Instance;

    bool Launch(const std::string& id, OnFinish onFinish);      // returns false, with a warning, if there is no such game or one runs
    bool TryLaunchRandom(OnFinish onFinish);                    // chooses by the weights of the catalogue
    bool CanLaunch() const { return !_active; }
    static void PrepareScreen();                                // terminals call it when they are created, or the first hack would read its screen in the middle of play
    bool IsActive() const { return _active && !_active->IsFinished(); }
    bool HasJustEnded() const { return Time::unscaledTime < _endedAt + IMicroGame::TimeToSee; }   // nobody has seen yet that the run goes on
    const IMicroGame* Active() const { return _active.get(); }   // the game also counts as active while its result is seen

    void Register(const std::string& id, MicroGameFactory factory);   // replaces an earlier factory of that id
    bool IsRegistered(const std::string& id) const;
    std::vector<std::string> RegisteredIds() const;
    std::string PickWeightedId(const std::vector<MicroGameChoice>& choices) const;   // at random, by their weights. Empty if none can come

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnDestroy() override;
    void OnApplicationPause(bool paused) override { if (paused) OnApplicationFocus(false); }
    void OnApplicationFocus(bool focused) override;
    void Describe(Fields& f);

private:
    void OnGesture(const GestureEvent& gesture);
    void OnRunEnded(const RunResult&) { Abandon(); }
    void Abandon();                                       // ends the game without calling back
    void End();

    Ref<MicroGameCatalogSO> catalog;                      // none: all games, with their own defaults
    float resultTime = 0.5f;                              // real seconds for which a result is seen before the run goes on
    std::vector<std::pair<std::string, MicroGameFactory>> _registry;
    std::shared_ptr<IMicroGame> _active;                  // shared, as the screen still reads it while it fades out
    OnFinish _onFinish;
    double _endedAt = -Infinity;                          // unscaled time
    float _resultSeen = 0;
    Subscriptions _heard;
};
