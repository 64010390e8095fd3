// A terminal in the way. When the player comes near, he has to hack it: if he wins, it disappears; if he loses, it hurts him.
// It also hurts when touched. Whoever takes a teleport past it is spared.
#pragma once
#include "game/hazards/ObstacleBase.h"
#include "game/microgames/MicroGameCatalogSO.h"

// How a terminal chooses its hack: the one it names, any, or one of its own list.
ENUM(HackLaunchMode, SpecificId, RandomAllRegistered, WeightedList)

class HackObstacle final : public ObstacleBase {
public:
    float triggerDistance = 5;                            // along the road, ahead of the player
    HackLaunchMode launchMode = HackLaunchMode::SpecificId;
    std::string specificMicroGameId = "hack_timing";
    std::vector<MicroGameChoice> weightedMicroGames;
    bool fallbackToAny = true;                            // when the chosen one can't be played; false: that counts as lost
    Ref<Template> hackedEffect;

    void ResetState() override { _started = false; }
    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
protected:
    void OnPlayerHit(GameObject* player) override;
private:
    void StartMicroGame();
    void Finish(bool won);
    bool _started = false;                                // it starts once for each time it is placed
};
