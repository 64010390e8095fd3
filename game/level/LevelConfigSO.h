// What a level is made of: its segments, its difficulty and its look.
#pragma once
#include "game/level/LevelSequencesSO.h"

class CharacterData;
class DifficultyProfileSO;
class LevelSegment;
class MusicTrackSO;
class PostProcessingOverridesSO;
class SegmentThemeSO;
class SpawnThemeProfileSO;

class LevelConfigSO : public Asset {
public:
    std::string displayName;
    float speed = 1;                                      // a factor for the speed and the length of this level
    Ref<LevelConfigSO> endless;                           // the configuration of endless runs in this level. Without one, this one is used
    Ref<LevelSequencesSO> sequences;
    Ref<DifficultyProfileSO> difficultyProfile;           // without one, the default profile is used
    Ref<SegmentThemeSO> segmentTheme;                     // how its ground and platforms look
    Ref<SpawnThemeProfileSO> spawnThemeProfile;           // how the things look that stand on ground and platforms
    Ref<Template> backgroundPrefab;                       // the scenery behind the level
    Ref<MusicTrackSO> levelMusic;
    Ref<CharacterData> characterOverride;                 // replaces the player's character
    Color backgroundColor{0.1f, 0.1f, 0.2f, 1};
    Ref<PostProcessingOverridesSO> postProcessingOverrides;

    const std::string& DisplayName() const { return displayName.empty() ? name : displayName; }
    Template* EmptySegmentPrefab() const;
    const std::vector<Ref<SegmentSequenceSO>>& StartupSequences() const;   // empty without sequences
    const std::vector<Ref<SegmentSequenceSO>>& EndingSequences() const;
    SharedSegmentPoolSO* SharedPool() const;
    int TotalPoolWeight() const;
    float GetSpawnChancePercent(int index) const;
    void ApplyThemeToSegment(LevelSegment* segment) const;
    void ApplyBackgroundColor() const;
    void ApplyPostProcessing() const;                     // switches the effects off if the level has none
    void Describe(Fields& f);
};
