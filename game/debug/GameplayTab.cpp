// ROZGRYWKA: the values of the current run. Changes made here last until "Reset debug menu".
#include "engine/base/random.h"
#include "game/core/DebugModifier.h"
#include "game/core/Note.h"
#include "game/debug/DebugActions.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/debug/DifficultyTexts.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelSegmentSpawner.h"
#include "game/player/PlayerController.h"
#include "game/player/PlayerPhysicsConfigSO.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"

static DebugModifier& Overrides() { return DebugModifier::Instance(); }

static const PlayerPhysicsConfigSO* PlayerPhysics() {
    auto* run = GameplayManager::Instance.get();
    PlayerController* player = run && run->GetPlayer() ? run->GetPlayer()->FindComponent<PlayerController>() : nullptr;
    return player ? player->PhysicsConfigAsset() : nullptr;
}

void DebugScreenDynamic::RenderOverride(const std::string& label, std::optional<float>& override, float configured, float min, float max) {
    AddLabel(label);
    AddSlider(min, max, override.value_or(configured), [=](float v) { return Format("{0}: {1:0.##}", label, v); }, [&override](float v) { override = v; });
}
void DebugScreenDynamic::RenderOverride(const std::string& label, std::optional<bool>& override, bool configured) {
    AddLabel(label);
    AddToggle(label, override.value_or(configured), [&override](bool on) { override = on; });
}

void DebugScreenDynamic::RenderRozgrywkaTab() {
    auto* run = GameplayManager::Instance.get();
    auto* config = run ? run->config.get() : nullptr;
    AddSectionHeader("USTAWIENIA ROZGRYWKI");
    RenderDebugObjectFields(config, TypeInfoOf<GameplayConfigSO>());

    if (config && config->categoryChances) {
        AddSectionHeader("SZANSE KATEGORII SPAWNU");
        for (auto& entry : config->categoryChances->categoryChances) {
            auto& changed = Overrides().CategoryChanceModifiers;
            auto found = changed.find(entry.category);
            AddLabel(entry.category);
            AddSlider(0, 1, found == changed.end() ? entry.chance : found->second, [category = entry.category](float v) { Overrides().CategoryChanceModifiers[category] = v; });
        }
    }

    AddSectionHeader("SEED ŚWIATA");
    AddLabel("Seed świata");
    AddInput("Seed", std::to_string(Random::Range(0, 100000)), 60, [](const std::string& typed) {
        Logger::LogInfo("[DebugMenu] Seed świata ustawiony na: " + typed, Tags::Debug);
        if (auto seed = ParseWhole(typed)) IRun::RandomSeed = *seed;   // from the next level on
    });

    auto* physics = PlayerPhysics();
    const float jump = physics ? physics->jumpForce : 16;
    AddSectionHeader("WYSOKOŚĆ SKOKU");
    AddLabel("Wysokość skoku");
    AddSlider(jump - 10, jump + 10, Overrides().JumpHeightOverride.value_or(jump), [](float v) { return Format("Wysokość: {0:0.0}", v); },
              [](float v) { Overrides().JumpHeightOverride = v; });
    RenderDashSection(physics);
    RenderCollapseSection();

    static const std::vector<GameMode> modes = {GameMode::LevelRun, GameMode::Modifiers, GameMode::Endless};
    std::vector<std::string> names;
    for (GameMode mode : modes) names.push_back(EnumName(mode));
    AddSectionHeader("TRYB GRY");
    AddDropdown("GameMode", names, int(DebugActions::GetCurrentGameMode()), [](int chosen) {
        DebugActions::SetGameMode(modes[size_t(chosen)]);
        Note(Tags::Debug, "[Debug] Game Mode ? {0}", EnumName(modes[size_t(chosen)]));
    });

    AddSectionHeader("EVENTY GRY");
    AddSectionHeader("DIFFICULTY & RHYTHM");
    AddLiveText(28, DifficultyTexts::Short);
    AddLiveText(24, DifficultyTexts::Details);
    AddLiveText(28, DifficultyTexts::ShortRhythm);
    RenderDifficultyButtons(48, [] { return 0; });
    AddButton("Game Over", 80, DebugActions::ForceGameOver);
}

void DebugScreenDynamic::RenderDashSection(const PlayerPhysicsConfigSO* physics) {
    AddSectionHeader("DASH");
    if (!physics) return AddLabel("PlayerPhysicsConfigSO niedostępny.");
    auto& o = Overrides();
    RenderOverride("Czas trwania (s)", o.DashDurationOverride, physics->dashDuration, 0.05f, 2);
    RenderOverride("Dystans", o.DashDistanceOverride, physics->dashDistance, 0.1f, 10);
    RenderOverride("Cooldown (s)", o.DashCooldownOverride, physics->dashCooldown, 0.1f, 10);
    RenderOverride("Ease Exponent", o.DashEaseExponentOverride, physics->dashEaseExponent, 1, 5);
    RenderOverride("Max Offset od TargetX", o.DashMaxOffsetOverride, physics->dashMaxOffsetFromTargetX, 0, 15);
    AddSectionHeader("DASH CAMERA FOLLOW");
    RenderOverride("Camera Follow", o.DashCameraFollowOverride, physics->dashCameraFollow);
    RenderOverride("Scroll Boost Multiplier", o.DashScrollBoostOverride, physics->dashScrollBoostMultiplier, 1, 5);
    AddSectionHeader("DASH ZOOM OUT");
    RenderOverride("Zoom Out", o.DashZoomOutOverride, physics->dashZoomOut);
    RenderOverride("Zoom Out %", o.DashZoomOutPercentOverride, physics->dashZoomOutPercent, 0, 100);
    RenderOverride("Zoom Transition (s)", o.DashZoomTransitionOverride, physics->dashZoomTransitionDuration, 0.05f, 1);
}

void DebugScreenDynamic::RenderCollapseSection() {
    AddSectionHeader("COLLAPSE CHASER");
    auto* run = GameplayManager::Instance.get();
    auto* collapse = run && run->config ? run->config->collapseConfig.get() : nullptr;
    if (!collapse) return AddLabel("CollapseConfigSO nieprzypisany.");
    auto& o = Overrides();
    RenderOverride("Włączony", o.CollapseEnabledOverride, true);
    RenderOverride("Chase Speed", o.CollapseChaseSpeedOverride, collapse->chaseSpeed, 1, 30);
    RenderOverride("Starting Gap", o.CollapseStartingGapOverride, collapse->startingGap, 5, 50);
    RenderOverride("Hit Slow Mult", o.CollapseHitSlowMultiplierOverride, collapse->hitSlowMultiplier, 0.1f, 1);
    RenderOverride("Hit Slow Duration", o.CollapseHitSlowDurationOverride, collapse->hitSlowDuration, 0.1f, 3);
    AddSectionHeader("FALL SLOWDOWN");
    RenderOverride("Fall Slow Mult", o.CollapseFallSlowMultiplierOverride, collapse->fallSlowMultiplier, 0.1f, 1);
    RenderOverride("Fall Slow Duration", o.CollapseFallSlowDurationOverride, collapse->fallSlowDuration, 0.1f, 5);
    auto& chaser = run->collapseChaser;
    if (chaser.IsActive()) AddLabel(Format("Gap: {0:F1} | Warning: {1} | Critical: {2}", chaser.Gap(), chaser.IsWarning(), chaser.IsCritical()));
}
