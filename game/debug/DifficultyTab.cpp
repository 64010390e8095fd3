// TRUDNOŚĆ: why the road is as hard as it is, and what comes next.
#include "engine/base/time.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/debug/DifficultyTexts.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGenerator.h"
#include "game/run/GameplayManager.h"

static GameDifficultyManager* Manager() { return GameDifficultyManager::Instance.get(); }
static const char* YesNo(bool yes) { return yes ? "TAK" : "NIE"; }
static std::string NameOf(const Asset* asset, const char* none) { return asset ? asset->name : none; }

LevelGenerator* DifficultyTexts::GetLevelGenerator() {
    auto* run = GameplayManager::Instance.get();
    return !run ? nullptr : run->levelGenerator ? run->levelGenerator.get() : run->GetComponentInChildren<LevelGenerator>();
}
static SegmentSequenceController* Sequence() {
    auto* generator = DifficultyTexts::GetLevelGenerator();
    return generator ? generator->SequenceController() : nullptr;
}

// ---- in the tab ROZGRYWKA ----

std::string DifficultyTexts::Short() {
    auto* d = Manager();
    if (!d) return "Diff: n/a";
    return Format("Diff: {0:F2} / {1:F2} | Tier: {2}", d->CurrentDifficulty(), d->ActiveProfile() ? d->ActiveProfile()->max : 3, EnumName(d->CurrentTier()));
}

std::string DifficultyTexts::Details() {
    auto* d = Manager();
    if (!d) return "";
    return "Profile: " + NameOf(d->ActiveProfile(), "<none>") + (d->IsBeginnerOverrideActive() ? " [BEGINNER OVERRIDE]" : "")
        + (d->IsMissingProfile() ? " [MISSING PROFILE]" : "") + "\nRequested: " + NameOf(d->RequestedProfile(), "<null>")
        + Format("\nPenalty: {0:F2} / {1:F2}\n", d->DeathPenalty(), d->MaxDeathPenalty())
        + Format("timeScale: {0:F2}{1}", Time::timeScale, d->IsDifficultyPaused() ? " [DIFF PAUSED]" : "");
}

std::string DifficultyTexts::ShortRhythm() {
    auto* s = Sequence();
    if (!s) return "Rhythm: ?";
    return Format("Hard: {0} | Since breather: {1}{2}", s->ConsecutiveHard(), s->SegmentsSinceBreather(), s->IsBreatherForced() ? " [FORCING BREATHER]" : "");
}

// ---- in the tab TRUDNOŚĆ ----

std::string DifficultyTexts::Difficulty() {
    auto* d = Manager();
    if (!d) return "GameDifficultyManager: n/a";
    auto* profile = d->ActiveProfile();
    const char* source = d->IsMissingProfile() ? "missing profile" : !profile ? "none" : !profile->curve.Empty() ? "normalized curve" : "normalized linear";
    return "Active: " + NameOf(profile, "<none>") + "\nRequested: " + NameOf(d->RequestedProfile(), "<null>")
        + Format("\nTier: {0} | Beginner override: {1}", EnumName(d->CurrentTier()), YesNo(d->IsBeginnerOverrideActive()))
        + Format("\nCurrent: {0:F2} / {1:F2} (min {2:F2})", d->CurrentDifficulty(), profile ? profile->max : 3, profile ? profile->min : 0)
        + Format("\nBase: {0:F2} | Penalty: {1:F2} / {2:F2}", d->LastBaseDifficulty(), d->LastEffectivePenalty(), d->MaxDeathPenalty())
        + Format("\nRun time: {0:F1}s | Score ?: {1:F0} (start {2:F0}, now {3:F0})", d->LastTimeElapsed(), d->LastScoreDelta(), d->StartScore(), d->LastScore())
        + Format("\nRamp: progress {0:P0} | Source: {1}", d->LastTargetDistance(), source)
        + Format("\nCollapse: speed x{0:F2}, gap x{1:F2}", d->CollapseSpeedMultiplier(), d->CollapseStartGapMultiplier())
        + Format("\ntimeScale: {0:F2} | Difficulty paused: {1}", Time::timeScale, YesNo(d->IsDifficultyPaused()));
}

std::string DifficultyTexts::Rhythm() {
    auto* s = Sequence();
    if (!s) return "SegmentSequenceController: n/a";
    const float difficulty = Manager() ? Manager()->CurrentDifficulty() : 0;
    const RhythmPoolDebugInfo pool = s->GetDebugInfo(difficulty);
    return Format("Hard streak: {0} / {1}", s->ConsecutiveHard(), s->RhythmMaxConsecutiveHard())
        + Format("\nSince breather: {0} / {1}", s->SegmentsSinceBreather(), s->RhythmBreatherInterval())
        + Format("\nHard threshold tier: {0}", s->RhythmHardTierThreshold())
        + "\nNext decision: " + (s->IsBreatherForced() ? "FORCE BREATHER" : "normal weighted pick") + "\nLast spawned: " + pool.lastSpawnedName
        + Format("\nMixed pool: {0}/{1} entries available at diff {2:F2}", pool.availableEntries, pool.totalEntries, difficulty)
        + Format("\nWeights: {0}/{1} | Breathers: {2} | Hard: {3}", pool.availableWeight, pool.totalWeight, pool.availableBreathers, pool.availableHard)
        + "\nAvoid breather repeat: " + YesNo(pool.avoidBreatherRepeat);
}

std::string DifficultyTexts::Generator() {
    auto* g = GetLevelGenerator();
    if (!g) return "LevelGenerator: n/a";
    auto* level = g->LevelConfig();
    auto* s = Sequence();
    return "Level: " + NameOf(level, "<none>")
        + Format("\nPool: {0} | Pool weight: {1}", NameOf(level ? level->SharedPool() : nullptr, "<none>"), level ? level->TotalPoolWeight() : 0)
        + Format("\nSpawned: {0} / {1}", g->SpawnedSegmentCount(), g->MaxActiveSegmentsRuntime())
        + Format("\nAhead distance: {0:F1} | Last end X: {1:F1}", g->EffectiveAheadDistance(), g->LastSpawnedEndWorldX())
        + Format("\nScroll frozen: {0} | Ending active: {1}", YesNo(g->IsScrollFrozen()), YesNo(g->AreEndingSequencesActive()))
        + Format("\nStartup remaining: {0} | Content exhausted: {1}", YesNo(s && s->HasStartupRemaining()), YesNo(s && s->IsContentExhausted()));
}

void DebugScreenDynamic::RenderTrudnoscRytmTab() {
    AddSectionHeader("PODGLĄD PROFILU TRUDNOŚCI");
    AddLiveText(20, DifficultyTexts::Difficulty);
    RenderDifficultyButtons(56, [] { return GameplayManager::Instance ? GameplayManager::Instance->Score : 0; });
    AddSectionHeader("RYTM SEGMENTÓW");
    AddLiveText(20, DifficultyTexts::Rhythm);
    AddSectionHeader("GENERATOR");
    AddLiveText(20, DifficultyTexts::Generator);
    AddButton("Force forward coverage", 56, [] { if (auto* g = DifficultyTexts::GetLevelGenerator()) g->ForceForwardCoverage(); });
    AddButton("Trim ahead of player", 56, [] { if (auto* g = DifficultyTexts::GetLevelGenerator()) g->TrimSegmentsAheadOfPlayer(1); });
}

void DebugScreenDynamic::RenderDifficultyButtons(float height, int (*startScore)()) {
    AddButton("Reset difficulty", height, [=] { if (Manager()) Manager()->ResetDifficulty(float(startScore())); });
    AddButton("Force OnLifeLost", height, [] { if (Manager()) Manager()->OnLifeLost(); });
    AddButton("Re-apply requested profile", height, [] { if (Manager()) Manager()->ApplyProfile(Manager()->RequestedProfile()); });
}
