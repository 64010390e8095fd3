// What a developer has changed while the game runs. Whoever needs one of these values asks here first, at the moment of use:
//     float force = DebugModifier::Instance().JumpHeightOverride.value_or(config.jumpForce);
#pragma once
#include <map>
#include <optional>
#include <string>

struct DebugModifier {
    static DebugModifier& Instance() { static DebugModifier store; return store; }
    void ResetAll() { *this = {}; }

    std::map<std::string, float> CategoryChanceModifiers;    // spawn chance of a category

    std::optional<float> MoveSpeedOverride;
    std::optional<bool> GodModeOverride;
    std::optional<int> CoinsOverride, GemsOverride, LivesOverride;
    std::optional<float> MagnetDurationOverride, ShieldDurationOverride;
    std::optional<float> JumpHeightOverride;                 // speed of a jump
    std::optional<float> DashDurationOverride, DashDistanceOverride, DashCooldownOverride, DashEaseExponentOverride, DashMaxOffsetOverride;
    std::optional<bool> DashCameraFollowOverride;
    std::optional<float> DashScrollBoostOverride;
    std::optional<bool> DashZoomOutOverride;
    std::optional<float> DashZoomOutPercentOverride, DashZoomTransitionOverride;
    std::optional<bool> CollapseEnabledOverride;
    std::optional<float> CollapseChaseSpeedOverride, CollapseStartingGapOverride;
    std::optional<float> CollapseHitSlowMultiplierOverride, CollapseHitSlowDurationOverride;
    std::optional<float> CollapseFallSlowMultiplierOverride, CollapseFallSlowDurationOverride;
};
