// A treasure at the end of a level: it shakes when the player comes near, opens when it is touched, and throws out what is in it.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "game/pickups/CollectableBase.h"
#include "game/pickups/ItemBurstConfigSO.h"
#include "game/player/SpineAnimator.h"

class ChestRaritySO;
class ExploitSO;
class Template;

class TreasureChest final : public CollectableBase {
public:
    static inline Event<GameObject*, TreasureChest*> OnTouched;   // the player and the chest, whose content is known from here on; the run ends the level then

    Event<> OnChestOpened, OnRewardsGranted;
    Event<ExploitSO*> OnExploitRolled;
    bool IsOpen() const { return _isOpen; }               // true once its loot is out
    ExploitSO* RolledExploit() const { return _rolledExploit.get(); }   // the card of the last opening, or nullptr
    const std::vector<BurstItemEntry>& Content() const { return _content; }   // the pickups that are still in it
    const std::vector<Ref<GameObject>>& Loot() const { return _loot; }  // the pickups that it has thrown out

    ChestRaritySO* Rarity() const { return rarity.get(); }
    void SetRarity(ChestRaritySO* value);

    void Collect(GameObject* collector) override;
    void StartMagnet(GameObject* target, float speed) override { if (!collected) CollectableBase::StartMagnet(target, speed); }   // an open chest isn't pulled
    void OpenChest(GameObject* player);                   // has no effect on an open chest
    void PlayIdle();
    TrackEntry* PlayOpen();                               // returns nullptr if there is no animation
    void ApplyRarity();

    void OnSpawn() override;
    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override { _rewardRoutine = {}; }
    void Describe(Fields& f);
private:
    Routine OpenChestRoutine(Ref<GameObject> player);
    void Hop(float height, float duration);

    Ref<ChestRaritySO> rarity;                            // without it, the chest is empty
    Ref<SkeletonRenderer> skeletonAnimation;
    std::string idleAnimName = "idle", nearAnimName = "shake", openAnimName = "open";
    float nearDistance = 9;                               // the chest shakes when the player is this near
    Ref<Template> rewardParticles;
    float vfxDuration = 2;                                // seconds that the effect of its opening takes; its glow takes one more

    SpineAnimator _spine;
    RoutineHandle _rewardRoutine;
    bool _isOpen = false;
    Ref<ExploitSO> _rolledExploit;
    std::vector<BurstItemEntry> _content;
    std::vector<Ref<GameObject>> _loot;
};
