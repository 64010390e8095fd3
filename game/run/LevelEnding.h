// How a level ends: the ending segments come, the player runs out of the last one by itself or opens the treasure that stands
// on it, the level gives its stars, and the next one begins.
#pragma once
#include "engine/scene/object.h"
#include "engine/base/event.h"
#include "game/core/LevelRunStarContext.h"
#include "game/run/TreasureEnding.h"
#include <memory>
#include <optional>

class GameplayManager;
class LevelGenerator;
class OutroSequence;
class TreasureChest;
struct RunResult;

class LevelEnding final : public Thing {
public:
    explicit LevelEnding(GameplayManager& run);
    ~LevelEnding() override;
    void Watch(LevelGenerator& generator);                // subscribes to the generator's segments, and to the end of its content
    void Begin();                                         // called once, when the target is reached
    void CheckSegments();                                 // called in every frame: the player may have come to the first or the last of the ending's segments
    void OpenTreasure(GameObject* player, TreasureChest* chest);   // the level ends here, wherever the chest stands
    void Complete();                                      // ends the level and gives its stars
    void Cancel();
    bool SaveStars(const RunResult& result);              // saves the stars of a completed level. Returns false if the level gives none
    // Called once, after a completed level. The next one follows, or the run ends here.
    void ContinueToNextLevel();
    void LeaveRun();
    bool IsWon() const { return _level.has_value(); }     // from the outro's beginning on, nothing can take the level from the player
    const std::optional<LevelRunStarContext>& WonLevel() const { return _level; }   // what its stars are given for
    bool HasTreasure() const { return _treasure.HasBegun(); }   // true while it is being opened
    static void RunAtNormalSpeed();
private:
    void HandleSegmentSpawned(GameObject* segment);
    void EaseRoad();
    void HandleSegmentRemoved(GameObject* segment);
    void HandleContentExhausted();
    void CheckFirstSegment();
    void CheckLastSegment();
    void CountLevel();
    float SecondsToGate() const;
    void PlayOutro();                                     // plays it once a level
    Routine CompleteLevel();
    void Finish();
    void NextLevel(const RunResult& result);

    GameplayManager& _run;
    RoutineHandle _ending;                                // runs from the target to the next level
    Ref<GameObject> _firstSegment, _lastSegment;          // the first and the last segment of the ending
    Ref<OutroSequence> _outro;                            // exists once it has been played
    std::optional<LevelRunStarContext> _level;            // once it is won
    TreasureEnding _treasure{*this, _run};
    std::unique_ptr<const RunResult> _completed;          // the result, until the run goes on or ends
};
