#include "game/pickups/TreasureChest.h"
#include "engine/base/time.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/VfxSpawner.h"
#include "game/core/calls.h"
#include "game/exploits/ExploitSO.h"
#include "game/pickups/ChestRaritySO.h"
#include "game/ui/AnimHelper.h"

namespace {
constexpr float LongestOpening = 3;                       // seconds of real time, whatever the animation does
constexpr float HopRise = 0.4f;                           // the part of the hop's time in which it rises
}

// ---- how it looks ----

void TreasureChest::Awake() {
    useAnimator = false;
    CollectableBase::Awake();
    if (!skeletonAnimation) skeletonAnimation = GetComponentInChildren<SkeletonRenderer>(true);
    _spine.skeleton = skeletonAnimation.get();
}

void TreasureChest::OnEnable() {
    CollectableBase::OnEnable();
    _isOpen = false;
    PlayIdle();
    ApplyRarity();
}

void TreasureChest::OnSpawn() {
    CollectableBase::OnSpawn();
    PlayIdle();
    ApplyRarity();
    _rolledExploit = nullptr;
    _isOpen = false;
    _content.clear();
    _loot.clear();
}

void TreasureChest::SetRarity(ChestRaritySO* value) {
    rarity = value;
    ApplyRarity();
}

void TreasureChest::ApplyRarity() { if (rarity && !rarity->spineSkinName.empty()) _spine.SetSkin(rarity->spineSkinName); }
void TreasureChest::PlayIdle() { _spine.Play(idleAnimName, true); }
TrackEntry* TreasureChest::PlayOpen() { return _spine.Play(openAnimName); }

void TreasureChest::Update() {
    if (collected || _spine.CurrentAnimation() != idleAnimName) return;
    auto* run = IRun::Current();
    IPlayerController* player = run ? run->GetPlayer() : nullptr;
    if (player && gameObject->Position().x - player->SceneObject()->Position().x < nearDistance) _spine.Play(nearAnimName, true);
}

// ---- how it opens ----

void TreasureChest::Collect(GameObject* collector) {
    if (!CanCollect(collector)) return;
    collected = true;
    DisableMagnet();
    OpenChest(collector);
}

void TreasureChest::OpenChest(GameObject* player) { if (!_rewardRoutine && !_isOpen) _rewardRoutine = StartRoutine(OpenChestRoutine(player)); }

// In real time, as the end of a level changes the speed of game time.
Routine TreasureChest::OpenChestRoutine(Ref<GameObject> player) {
    static const ChestRaritySO empty;
    const ChestRaritySO& r = rarity ? *rarity : empty;
    _content = r.BuildBurstItems();                       // now, so that it is saved if the game is killed before the chest is open
    _rolledExploit = ChestRewardRoller::Roll(rarity.get());
    OnTouched(player.get(), this);

    if (rarity && r.anticipationShakeDuration > 0 && r.anticipationShakeIntensity > 0) {
        RoutineHandle shake = AnimHelper::Shake(this, gameObject, r.anticipationShakeIntensity, r.anticipationShakeDuration);
        while (shake) co_await NextFrame();
    }

    PlaySfx(r.openSound ? r.openSound.get() : CollectSoundEvent());
    if (rarity) Hop(r.openBounceHeight, r.openBounceDuration);
    Ref<TrackEntry> opening = PlayOpen();
    PlayEffect(r.openVfxPrefab.get(), gameObject->Position(), vfxDuration);
    PlayEffect(r.glowVfxPrefab.get(), gameObject->Position(), vfxDuration + 1);
    OnChestOpened();
    for (float waited = 0; opening && !opening->IsComplete() && waited < LongestOpening; waited += Time::unscaledDeltaTime) co_await NextFrame();

    PlayEffect(rewardParticles.get(), gameObject->Position());
    _loot = r.SpawnRewardBurst(gameObject->Position(), std::exchange(_content, {}));
    PlaySfx(r.rewardSound.get());
    _isOpen = true;
    OnRewardsGranted();
    if (_rolledExploit) OnExploitRolled(_rolledExploit.get());
}

void TreasureChest::Hop(float height, float duration) {
    if (height <= 0) return;
    const Vec3 rest = gameObject->LocalPosition();
    auto land = [this, rest, duration] { AnimHelper::MoveTo(this, gameObject, rest, (1 - HopRise) * duration, Ease::OutBounce); };
    AnimHelper::MoveTo(this, gameObject, rest + Vec3{0, height}, HopRise * duration, Ease::OutQuad, land);
}

void TreasureChest::Describe(Fields& f) {
    CollectableBase::Describe(f);
    FIELDS(rarity, skeletonAnimation, idleAnimName, nearAnimName, openAnimName, nearDistance, rewardParticles, vfxDuration);
    SHOW(_isOpen, _loot);
}
COMPONENT(TreasureChest)
