// The road of an endless run, as the game builds it for a player who neither stops nor gets hurt. Nobody has to play it.
#pragma once
#include "engine/scene/object.h"
#include "game/level/GameDifficultyManager.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/LevelGeneratorConfigSO.h"
#include "game/level/LevelSegment.h"
#include "game/level/SegmentSequenceController.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/SpeedController.h"
#include <map>

struct RoadPiece {
    const Template* segment;
    float start;                                          // units from the start of the run
    float time = 0, speed = 0, difficulty = 0;            // when the player reaches it: seconds, units per second
    float since = Infinity;                               // seconds since the same segment came. Infinity: it is new to the run
    bool IsNew() const { return since == Infinity; }
    bool IsBreather() const { return SegmentSequenceController::IsBreatherPrefab(segment); }
};

inline std::vector<RoadPiece> EndlessRoad(const LevelConfigSO& level, int seed, float seconds) {
    constexpr float Step = 0.1f;
    auto& tuning = *Assets::Find<GameplayConfigSO>("run-tuning");
    auto* manager = new GameObject("difficulty");
    manager->SetActive(false);                            // until it has its settings
    auto& difficulty = *manager->AddComponent<GameDifficultyManager>();
    difficulty.settings = Assets::Find<DifficultySettingsSO>("difficulty-settings");
    manager->SetActive(true);
    difficulty.ApplyProfile(level.difficultyProfile.get());
    SpeedController speed(tuning.baseMoveSpeed, nullptr);
    SegmentSequenceController next({}, SeededRandom(seed));
    for (auto& sequence : level.StartupSequences()) next.EnqueueStartup(sequence.get());
    next.SetMixedPoolFromConfig(level.SharedPool());

    std::vector<RoadPiece> road;
    size_t reached = 0;
    std::map<const Template*, float> met;                 // and when it came last
    for (float time = 0, way = 0, end = 0; time < seconds; time += Step) {
        speed.UpdateDynamicBase(time, &tuning, level.speed);
        difficulty.UpdateDifficulty(way, difficulty.GetEndlessDifficultyProgress(way));
        for (; end < way + tuning.levelGeneratorConfig->spawnAheadDistance; end += road.back().segment->Get<LevelSegment>()->Length()) {
            const Template* segment = next.TryGetNext();
            if (!segment) next.NotifySegmentSpawned(level.EmptySegmentPrefab());
            road.push_back({segment ? segment : level.EmptySegmentPrefab(), end});
        }
        for (; reached < road.size() && road[reached].start <= way; reached++) {
            auto& piece = road[reached];
            piece.time = time;
            piece.speed = speed.EffectiveScrollSpeed();
            piece.difficulty = difficulty.CurrentDifficulty();
            auto [last, isNew] = met.emplace(piece.segment, time);
            if (!isNew) piece.since = time - std::exchange(last->second, time);
        }
        way += speed.EffectiveScrollSpeed() * Step;
    }
    road.resize(reached);
    Destroy(manager);
    return road;
}
