#include "game/level/LevelConfigSO.h"
#include "engine/draw/camera.h"
#include "game/core/MusicTrackSO.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelSegment.h"
#include "game/level/SegmentThemeSO.h"
#include "game/level/SpawnThemeProfileSO.h"
#include "game/profile/CharacterData.h"
#include "game/worldfx/PostProcessingController.h"

namespace { const std::vector<Ref<SegmentSequenceSO>> NoSequences; }

const std::vector<Ref<SegmentSequenceSO>>& LevelConfigSO::StartupSequences() const { return sequences ? sequences->startupSequences : NoSequences; }
const std::vector<Ref<SegmentSequenceSO>>& LevelConfigSO::EndingSequences() const { return sequences ? sequences->endingSequences : NoSequences; }
SharedSegmentPoolSO* LevelConfigSO::SharedPool() const { return sequences ? sequences->sharedPool.get() : nullptr; }
Template* LevelConfigSO::EmptySegmentPrefab() const { return sequences ? sequences->EmptySegmentPrefab() : nullptr; }
int LevelConfigSO::TotalPoolWeight() const { return sequences ? sequences->TotalPoolWeight() : 0; }
float LevelConfigSO::GetSpawnChancePercent(int index) const { return sequences ? sequences->GetSpawnChancePercent(index) : 0; }

void LevelConfigSO::ApplyThemeToSegment(LevelSegment* segment) const {
    if (segment && segmentTheme) segmentTheme->ApplyToSegment(*segment);
}

void LevelConfigSO::ApplyBackgroundColor() const {
    if (auto* camera = Camera::Main()) camera->backgroundColor = backgroundColor;
}

void LevelConfigSO::ApplyPostProcessing() const {
    auto* effects = PostProcessingController::Instance.get();
    if (!effects) return;
    if (postProcessingOverrides) effects->ApplyOverrides(postProcessingOverrides.get());
    else effects->ResetToDefault();
}

ASSET(LevelConfigSO)
void LevelConfigSO::Describe(Fields& f) {
    FIELDS(displayName, speed, endless, sequences, difficultyProfile, segmentTheme, spawnThemeProfile, backgroundPrefab, levelMusic,
           characterOverride, backgroundColor, postProcessingOverrides);
}
