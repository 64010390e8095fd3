// Every kind of power-up. What each costs and gives is authored in assets/items/powerups.txt.
#pragma once
#include "engine/scene/object.h"
#include "game/modifiers/ValueCalculationMode.h"
#include "game/powerups/PowerUpBaseSO.h"
#include <optional>

class GameplayModifierSO;

// ---- for a while ----

// Pulls coins and all else that is magnetic.
class MagnetPowerUpSO final : public TimedPowerUpBaseSO {
public:
    float magnetRadius = 3, magnetForce = 20;             // units, units per second
    LayerMask magnetLayerMask;                            // the layers of what it pulls
    float magnetYOffset = 0.75f;                          // the height of its waves above the player
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

// No hit costs a life. Several power-ups may give a shield: it stays until the last of them is over.
class ShieldPowerUpSO : public TimedPowerUpBaseSO {
public:
    static void Resume(IRun& run);                        // after the player was away: his own time stood still, but not that of his power-ups
    float Duration() const override;
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
};

// Speeds up the run behind a shield, which also increases the distance to the collapse.
class OverclockPowerUpSO final : public ShieldPowerUpSO {
public:
    static constexpr const char* SourceKey = "PowerUp.Overclock";   // names its factor on the world's speed
    float speedMultiplier = 2;
    float Duration() const override { return duration; }
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

class DoubleCoinsPowerUpSO final : public TimedPowerUpBaseSO {
public:
    Ref<GameplayModifierSO> coinModifier;                 // must not be a modifier that cards use, as its end would remove theirs; empty: doubles coins
    ValueCalculationMode multiplyMode = ValueCalculationMode::Multiply;   // of the modifier that is made when there is none
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

class SlowMoChipPowerUpSO final : public TimedPowerUpBaseSO {
public:
    float slowMoScale = 0.5f;
    bool RunsOnRealTime() const override { return slowMoScale <= 0; }   // a full stop would never end in game time
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

// Everything stands still, the player as well: a moment to look ahead. After it, the collapse is at its full distance at least.
class TimeFreezePowerUpSO final : public TimedPowerUpBaseSO {
public:
    bool RunsOnRealTime() const override { return true; }
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
};

class DoubleJumpPowerUpSO final : public TimedPowerUpBaseSO {
public:
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
private:
    static inline std::optional<bool> _before;            // whether the player could double-jump before; nullopt while none is active
};

// Switches the player's gestures off. Nothing plays in his place yet, so no level contains it.
class AutoModePowerUpSO final : public TimedPowerUpBaseSO {
public:
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
};

class BitVaultPowerUpSO final : public TimedPowerUpBaseSO {   // does nothing yet
public:
    void Activate(IRun&) override {}
};

// ---- at once ----

// Destroys the enemies around the player.
class FirewallPowerUpSO final : public InstantPowerUpBaseSO {
public:
    float radius = 8;
    std::string virusTag = "Virus";                       // the tag of what it destroys
    Ref<Template> virusBurst;                             // it appears where each of them was
    void Activate(IRun& run) override;
    void Describe(Fields& f);
};

class HealthRestorePowerUpSO final : public InstantPowerUpBaseSO {
public:
    int healAmount = 1;
    void Activate(IRun& run) override;
    void Describe(Fields& f);
};
