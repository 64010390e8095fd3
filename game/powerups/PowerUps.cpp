#include "game/powerups/PowerUps.h"
#include "engine/physics/physics.h"
#include "game/core/DebugModifier.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/TimeManager.h"
#include "game/core/VfxSpawner.h"
#include "game/enemies/EnemyBase.h"
#include "game/modifiers/GameplayModifierManager.h"
#include "game/powerups/PowerUpManager.h"
#include <array>

namespace {
constexpr const char *SlowMoKey = "PowerUp.SlowMo", *FreezeKey = "PowerUp.TimeFreeze";

void SetTimeFactor(const char* key, float factor) { if (TimeManager::Instance) TimeManager::Instance->SetTimeFactor(key, factor); }
void RemoveTimeFactor(const char* key) { if (TimeManager::Instance) TimeManager::Instance->RemoveTimeFactor(key); }

// Finds another power-up of the same kind, with values of its own: when a weak magnet ends, a strong one may still be active.
template <class Kind> Kind* StillActive(IRun& run) {
    Kind* last = nullptr;
    for (auto& active : run.PowerUps().GetActivePowerUps()) if (auto* other = dynamic_cast<Kind*>(active.powerUp.get())) last = other;
    return last;
}
}

// ---- for a while ----

void MagnetPowerUpSO::Activate(IRun& run) {
    IPlayerController* player = run.GetPlayer();
    if (!player) return;
    player->EnableMagnet(true);
    player->ApplyMagnetSettings(magnetRadius, magnetForce, magnetLayerMask, magnetYOffset);
}
void MagnetPowerUpSO::Deactivate(IRun& run) {
    if (auto* other = StillActive<MagnetPowerUpSO>(run)) other->Activate(run);
    else if (auto* player = run.GetPlayer()) player->EnableMagnet(false);
}

static float ShieldTimeLeft(IRun& run) {
    float longest = 0;
    for (auto& active : run.PowerUps().GetActivePowerUps())
        if (dynamic_cast<ShieldPowerUpSO*>(active.powerUp.get())) longest = std::max(longest, active.timer);
    return longest;
}

float ShieldPowerUpSO::Duration() const { return DebugModifier::Instance().ShieldDurationOverride.value_or(duration); }
void ShieldPowerUpSO::Resume(IRun& run) {
    const float left = ShieldTimeLeft(run);
    if (auto* player = run.GetPlayer(); player && left > 0) player->EnableShield(true, left);
}
void ShieldPowerUpSO::Activate(IRun& run) { if (auto* player = run.GetPlayer()) player->EnableShield(true, ShieldTimeLeft(run)); }
void ShieldPowerUpSO::Deactivate(IRun& run) {
    auto* player = run.GetPlayer();
    if (!player || ShieldTimeLeft(run) > 0) return;
    const bool runsOut = player->IsShieldEnabled() && run.AllowsPlayerInput();   // his own time may be a frame behind
    player->EnableShield(false, 0);
    if (runsOut) player->OnShieldBreak();
}

void OverclockPowerUpSO::Activate(IRun& run) {
    ShieldPowerUpSO::Activate(run);
    run.SetSpeedMultiplier(SourceKey, speedMultiplier);
}
void OverclockPowerUpSO::Deactivate(IRun& run) {
    ShieldPowerUpSO::Deactivate(run);
    if (auto* other = StillActive<OverclockPowerUpSO>(run)) run.SetSpeedMultiplier(SourceKey, other->speedMultiplier);
    else run.RemoveSpeedMultiplier(SourceKey);
}

void DoubleCoinsPowerUpSO::Activate(IRun&) {
    if (!coinModifier) {
        coinModifier = Assets::Create<GameplayModifierSO>("double_coins_powerup");
        coinModifier->id = coinModifier->name;
        coinModifier->valueMode = multiplyMode;
        coinModifier->sentiment = ModifierSentiment::Positive;
        coinModifier->value = 2;
    }
    if (auto* modifiers = GameplayModifierManager::Instance.get()) modifiers->Add(coinModifier.get());
}
void DoubleCoinsPowerUpSO::Deactivate(IRun&) {
    if (auto* modifiers = GameplayModifierManager::Instance.get()) modifiers->Remove(coinModifier.get());
}

void SlowMoChipPowerUpSO::Activate(IRun&) { SetTimeFactor(SlowMoKey, slowMoScale); }
void SlowMoChipPowerUpSO::Deactivate(IRun& run) {
    if (auto* other = StillActive<SlowMoChipPowerUpSO>(run)) other->Activate(run);
    else RemoveTimeFactor(SlowMoKey);
}

void TimeFreezePowerUpSO::Activate(IRun&) { SetTimeFactor(FreezeKey, 0); }
void TimeFreezePowerUpSO::Deactivate(IRun& run) {
    if (StillActive<TimeFreezePowerUpSO>(run)) return;
    RemoveTimeFactor(FreezeKey);
    if (run.State == GameplayState::Playing) run.StartChase();
}

void DoubleJumpPowerUpSO::Activate(IRun& run) {
    IPlayerController* player = run.GetPlayer();
    if (!player) return;
    if (!_before) _before = player->IsDoubleJumpEnabled();
    player->EnableDoubleJump(true);
}
void DoubleJumpPowerUpSO::Deactivate(IRun& run) {
    if (StillActive<DoubleJumpPowerUpSO>(run)) return;
    bool before = std::exchange(_before, std::nullopt).value_or(true);
    if (auto* player = run.GetPlayer(); player && !before) player->EnableDoubleJump(false);
}

void AutoModePowerUpSO::Activate(IRun& run) { if (auto* player = run.GetPlayer()) player->EnableAutoMode(true); }
void AutoModePowerUpSO::Deactivate(IRun& run) {
    if (auto* player = run.GetPlayer(); player && !StillActive<AutoModePowerUpSO>(run)) player->EnableAutoMode(false);
}

// ---- at once ----

// Enemies are killed. Anything else with the tag is only deactivated: its pool activates it again with what it belongs to.
void FirewallPowerUpSO::Activate(IRun& run) {
    IPlayerController* player = run.GetPlayer();
    if (!player) return;
    std::array<Ref<Collider>, 128> found;
    int count = OverlapCircle(player->SceneObject()->Position().xy(), radius, LayerMask(AllLayers), found, Triggers::Include);
    for (int i = 0; i < count; i++) {
        GameObject* virus = found[size_t(i)] ? found[size_t(i)]->gameObject : nullptr;
        if (!virus || virus->tag != virusTag || !virus->ActiveInHierarchy()) continue;
        if (auto enemy = virus->GetComponent<EnemyBase>()) {
            enemy->OnHitByFirewall();
            continue;
        }
        PlayEffect(virusBurst.get(), found[size_t(i)]->WorldBounds().Center());
        virus->SetActive(false);
    }
}

void HealthRestorePowerUpSO::Activate(IRun& run) { run.AddLives(healAmount); }   // the HUD animates it

// ---- authored fields ----

void TimedPowerUpBaseSO::Describe(Fields& f) { PowerUpBaseSO::Describe(f); FIELDS(duration, endSound); }
void MagnetPowerUpSO::Describe(Fields& f) { TimedPowerUpBaseSO::Describe(f); FIELDS(magnetRadius, magnetForce, magnetLayerMask, magnetYOffset); }
void OverclockPowerUpSO::Describe(Fields& f) { ShieldPowerUpSO::Describe(f); FIELDS(speedMultiplier); }
void DoubleCoinsPowerUpSO::Describe(Fields& f) { TimedPowerUpBaseSO::Describe(f); FIELDS(coinModifier, multiplyMode); }
void SlowMoChipPowerUpSO::Describe(Fields& f) { TimedPowerUpBaseSO::Describe(f); FIELDS(slowMoScale); }
void FirewallPowerUpSO::Describe(Fields& f) { InstantPowerUpBaseSO::Describe(f); FIELDS(radius, virusTag, virusBurst); }
void HealthRestorePowerUpSO::Describe(Fields& f) { InstantPowerUpBaseSO::Describe(f); FIELDS(healAmount); }
ASSET(MagnetPowerUpSO)
ASSET(ShieldPowerUpSO)
ASSET(OverclockPowerUpSO)
ASSET(DoubleCoinsPowerUpSO)
ASSET(SlowMoChipPowerUpSO)
ASSET(TimeFreezePowerUpSO)
ASSET(DoubleJumpPowerUpSO)
ASSET(AutoModePowerUpSO)
ASSET(BitVaultPowerUpSO)
ASSET(FirewallPowerUpSO)
ASSET(HealthRestorePowerUpSO)
