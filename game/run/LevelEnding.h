// How a level ends: the ending segments come, the player runs out of the last one by itself or opens the treasure that stands
// on it, the level gives its stars, and the next one begins.
#pragma once
#include "engine/scene/object.h"
#include "engine/base/event.h"
#include "game/core/RunResult.h"
#include "game/run/TreasureEnding.h"
#include <optional>

class GameplayManager;
class LevelGenerator;
class OutroSequence;
class TreasureChest;

class LevelEnding final : public Thing {
public:
    explicit LevelEnding(GameplayManager& run) : _run(run) {}
    void Watch(LevelGenerator& generator);                // subscribes to its segments, and to the end of its content
    void Begin();                                         // once: the target is reached
    void CheckSegments();                                 // every frame: the player may have come to the first or the last one
    void OpenTreasure(GameObject* player, TreasureChest* chest);   // the level ends here, wherever it is
    void Complete();                                      // ends the level and gives its stars
    void Cancel();
    bool SaveStars(const RunResult& result) const;        // of a completed level; false: it gives none
    // Once, after a completed level: on to the next one, or the run ends here.
    void ContinueToNextLevel();
    void LeaveRun();
    bool HasBegunOutro() const { return bool(_outro); }   // from here on nothing is dangerous
    bool HasTreasure() const { return _treasure.HasBegun(); }   // true while it is being opened
    static void RunAtNormalSpeed();
private:
    void HandleSegmentSpawned(GameObject* segment);
    void EaseRoad();
    void HandleSegmentRemoved(GameObject* segment);
    void HandleContentExhausted();
    void CheckFirstSegment();
    void CheckLastSegment();
    void PlayOutro();                                     // once a level
    Routine CompleteLevel();
    void Finish();
    void NextLevel(const RunResult& result);

    GameplayManager& _run;
    RoutineHandle _ending;                                // runs from the target to the next level
    Ref<GameObject> _firstSegment, _lastSegment;          // of the ending
    Ref<OutroSequence> _outro;                            // once it has been played
    TreasureEnding _treasure{*this, _run};
    std::optional<RunResult> _completed;                  // until the run goes on or ends
};
