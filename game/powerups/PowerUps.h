// Every kind of power-up. What each costs and gives is authored in assets/items/powerups.txt.
#pragma once
#include "engine/scene/object.h"
#include "game/powerups/PowerUpBaseSO.h"
#include <optional>

class GameplayModifierSO;

// ---- for a while ----

// Pulls coins and all else that is magnetic.
class MagnetPowerUpSO final : public TimedPowerUpBaseSO {
public:
    float magnetRadius = 3, magnetForce = 20;             // units, units per second
    LayerMask magnetLayerMask;                            // of what it pulls
    float magnetYOffset = 0.75f;                          // of its waves, from the player
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

// No hit costs a life. Several power-ups may bring the shield: it stays until the last of them is over.
class ShieldPowerUpSO : public TimedPowerUpBaseSO {
public:
    float Duration() const override;
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
};

// Rushes on behind a shield, and leaves the collapse behind.
class OverclockPowerUpSO final : public ShieldPowerUpSO {
public:
    static constexpr const char* SourceKey = "PowerUp.Overclock";   // of its factor on the world's speed
    float speedMultiplier = 2;
    float Duration() const override { return duration; }
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

class DoubleCoinsPowerUpSO final : public TimedPowerUpBaseSO {
public:
    Ref<GameplayModifierSO> coinModifier;                 // that no card has, or the end takes that one's away. None: twice as many
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

class SlowMoChipPowerUpSO final : public TimedPowerUpBaseSO {
public:
    float slowMoScale = 0.5f;
    void Activate(IRun& run) override;
    void Deactivate(IRun& run) override;
    void Describe(Fields& f);
};

// Everything stands still, the player as well: a moment to look ahead. The collapse loses the trail meanwhile.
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
    std::optional<bool> _before;                          // whether the player could anyway; none while it doesn't run
};

// No gestures are read. Nothing runs for the player either, so no level holds one.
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
    std::string virusTag = "Virus";                       // of what it destroys
    Ref<Template> virusBurst;                             // seen where each of them was
    void Activate(IRun& run) override;
    void Describe(Fields& f);
};

class HealthRestorePowerUpSO final : public InstantPowerUpBaseSO {
public:
    int healAmount = 1;
    void Activate(IRun& run) override;
    void Describe(Fields& f);
};
