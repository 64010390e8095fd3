// Values that a developer has changed while the game runs. Code that needs one of them checks here first, at each use:
//     float force = DebugModifier::Instance().JumpHeightOverride.value_or(config.jumpForce);
#pragma once
#include "engine/base/describe.h"
#include <map>

struct DebugModifier {
    static DebugModifier& Instance() { static DebugModifier store; return store; }
    void ResetAll() { *this = {}; }
    void Describe(Fields& f);                             // names the overrides, so that they can be looked up

    std::map<std::string, float> CategoryChanceModifiers;    // the spawn chance of each category

    std::optional<float> MoveSpeedOverride;
    std::optional<bool> GodModeOverride;                     // this and the next three are only kept: the menu changes the player and the run directly
    std::optional<int> CoinsOverride, GemsOverride, LivesOverride;
    std::optional<float> MagnetDurationOverride, ShieldDurationOverride;   // the magnet's has no effect
    std::optional<float> JumpHeightOverride;                 // the speed with which a jump begins
    std::optional<float> DashDurationOverride, DashDistanceOverride, DashCooldownOverride, DashEaseExponentOverride, DashMaxOffsetOverride;
    std::optional<bool> DashCameraFollowOverride;
    std::optional<float> DashScrollBoostOverride;
    std::optional<bool> DashZoomOutOverride;
    std::optional<float> DashZoomOutPercentOverride, DashZoomTransitionOverride;
    std::optional<bool> CollapseEnabledOverride;
    std::optional<float> CollapseChaseSpeedOverride, CollapseStartingGapOverride;
    std::optional<float> CollapseHitSlowMultiplierOverride, CollapseHitSlowDurationOverride;
    std::optional<float> CollapseFallSlowMultiplierOverride, CollapseFallSlowDurationOverride;

    // ---- as a file: the spawn chances and the overrides up to the jump; those of the dash and the collapse are not in it ----
    std::string ToJson() const;
    void FromJson(const std::string& json);               // throws on malformed text, and then changes nothing

    struct CategoryChancePair { std::string category; float value = 0; void Describe(Fields& f); };
    struct DebugModifierSerializable {
        std::vector<CategoryChancePair> CategoryChanceModifiers;
        bool HasMoveSpeedOverride = false;       float MoveSpeedOverride = 0;
        bool HasGodModeOverride = false;         bool GodModeOverride = false;
        bool HasCoinsOverride = false;           int CoinsOverride = 0;
        bool HasGemsOverride = false;            int GemsOverride = 0;
        bool HasLivesOverride = false;           int LivesOverride = 0;
        bool HasMagnetDurationOverride = false;  float MagnetDurationOverride = 0;
        bool HasShieldDurationOverride = false;  float ShieldDurationOverride = 0;
        bool HasJumpHeightOverride = false;      float JumpHeightOverride = 0;

        DebugModifierSerializable() = default;
        explicit DebugModifierSerializable(const DebugModifier& from);
        void ApplyTo(DebugModifier& target) const;
        void Describe(Fields& f);
    };
};
