// Shows a tip when the player runs into it, once for each time it is spawned.
#pragma once
#include "game/core/LevelItemBase.h"
#include "game/level/TutorialTipSO.h"

class TutorialTriggerZone final : public LevelItemBase {
public:
    Ref<TutorialTipSO> tip;
    std::string playerTag = "Player";

    Vec2 GetTriggerSize() const;                          // the size of the zone's box
    void OnSpawn() override { triggered = false; }
    void ResetState() override { triggered = false; }
    void OnTriggerEnter(Collider& other) override { OnTriggerStay(other); }
    void OnTriggerStay(Collider& other) override;
    void Describe(Fields& f);
private:
    bool CanFollowTip() const;
    bool triggered = false;
};
