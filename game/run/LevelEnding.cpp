#include "game/run/LevelEnding.h"
#include "engine/base/time.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/IPlayerController.h"
#include "game/core/Note.h"
#include "game/core/RunResult.h"
#include "game/core/TimeManager.h"
#include "game/core/ViewEdges.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/LevelSequencesSO.h"
#include "game/level/LevelStarConfigSO.h"
#include "game/level/background/BackgroundManager.h"
#include "game/powerups/PowerUpManager.h"
#include "game/powerups/PowerUps.h"
#include "game/profile/PlayerManager.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/OutroSequence.h"
#include "game/run/RunSessionManager.h"
#include "game/ui/ScreenNames.h"

namespace {
constexpr int CoveragePasses = 5;                         // enough to place all ending segments at once
constexpr float RunOutPast = 4;                           // the player runs this far past the end and out of view, and so does the pet behind him
constexpr float LongestRunOut = 5;                        // seconds; whatever stops the player then, the level ends
constexpr float RunOutProbeMargin = 2;
constexpr float UnmeasuredLength = 20;                    // the length of an object that is no level segment
constexpr float EasyBefore = 56;                          // the road is easy from this many units before the level's target on
constexpr float PassedSlack = 0.01f;

std::string NameOf(const Ref<GameObject>& segment) { return segment ? segment->name : "null"; }
std::string InWords(Vec3 place) { return Format("({0:F2}, {1:F2}, {2:F2})", place.x, place.y, place.z); }

// A segment that has returned to its pool counts as passed.
bool HasPassed(float x, const Ref<GameObject>& segment) {
    if (!segment || !segment->ActiveInHierarchy()) return true;
    auto measured = segment->GetComponent<LevelSegment>();
    float end = measured ? measured->GetEndPosition().x : segment->Position().x + UnmeasuredLength;
    return x >= end - PassedSlack;
}
}

LevelEnding::LevelEnding(GameplayManager& run) : _run(run) {}
LevelEnding::~LevelEnding() = default;

// ---- events of the level generator ----

void LevelEnding::Watch(LevelGenerator& generator) {
    generator.OnSegmentSpawned.Add(this, &LevelEnding::HandleSegmentSpawned);
    generator.OnSegmentRemoved.Add(this, &LevelEnding::HandleSegmentRemoved);
    generator.OnContentExhausted.Add(this, &LevelEnding::HandleContentExhausted);
}

void LevelEnding::HandleSegmentSpawned(GameObject* segment) {
    auto& generator = *_run.levelGenerator;
    if (!generator.AreEndingSequencesActive() && !generator.IsSpawningEndingSegment) return EaseRoad();
    if (!_firstSegment) _firstSegment = segment;
    _lastSegment = segment;
}

// Players take a full progress bar for the end, so only easy segments are added from shortly before it is full. A long one that
// began earlier may still reach beyond that.
void LevelEnding::EaseRoad() {
    auto& generator = *_run.levelGenerator;
    const auto* sequences = LevelSequencesSO::Current();
    const float built = float(_run.Score) + generator.LastSpawnedEndWorldX() - _run.PlayerTargetX;
    const bool endsAtTarget = _run.rules.advances && _run.Tuning().autoAdvanceOnScoreThreshold && _run.CurrentGameMode != GameMode::Endless;
    if (!sequences || !endsAtTarget || built + EasyBefore < float(_run.EffectiveScoreToAdvance())) return;
    if (!generator.SequenceController()->HasStartupRemaining()) generator.QueueStartupSequence(sequences->easySequence.get());
}

void LevelEnding::HandleSegmentRemoved(GameObject* segment) {
    for (auto* known : {&_firstSegment, &_lastSegment}) if (*known == segment) *known = nullptr;
}

void LevelEnding::HandleContentExhausted() {
    if (_ending) return;
    Logger::LogInfo("[GameplayManager] Content exhausted — starting level-complete flow.", Tags::System);
    _run.SetState(GameplayState::EndingApproach);
    _ending = _run.StartRoutine(CompleteLevel());
}

// ---- the ending ----

void LevelEnding::Begin() {
    if (_ending) return;
    _run.SetState(GameplayState::EndingApproach);
    Note(Tags::System, "[GameplayManager] === ENDING SEQUENCE START ===");
    if (auto* generator = _run.levelGenerator.get()) {
        auto tellAfter = [&](const char* step) { Note(Tags::System, "[GameplayManager] After {0}: AreEndingActive={1}", step, generator->AreEndingSequencesActive()); };
        const std::string place = _run.GetPlayer() ? InWords(_run.GetPlayer()->SceneObject()->Position()) : "";
        Note(Tags::System, "[GameplayManager] PlayerPos={0}, AreEndingActive={1}", place, generator->AreEndingSequencesActive());
        generator->TrimSegmentsAheadOfPlayer(1);
        tellAfter("trim");
        generator->TriggerEndingSequences();
        tellAfter("TriggerEnding");
        const int before = generator->SpawnedSegmentCount();
        for (int i = 0; i < CoveragePasses; i++) generator->ForceForwardCoverage();
        Note(Tags::System, "[GameplayManager] After ForceForwardCoverage: segments {0} -> {1}, first={2}, last={3}", before, generator->SpawnedSegmentCount(),
             NameOf(_firstSegment), NameOf(_lastSegment));
    }
    _ending = _run.StartRoutine(CompleteLevel());
}

void LevelEnding::CheckSegments() {
    if (!_run.GetPlayer() || _run.fallOutDetector.IsInFallSequence()) return;
    CheckFirstSegment();
    CheckLastSegment();
}

// The ending has begun: the wall stops for good, and the outro plays.
void LevelEnding::CheckFirstSegment() {
    auto segment = _firstSegment ? _firstSegment->GetComponent<LevelSegment>() : nullptr;
    if (!segment || _run.GetPlayer()->SceneObject()->Position().x < segment->GetStartPosition().x) return;
    _firstSegment = nullptr;
    _run.collapseChaser.GiveUp();
    CountLevel();
    PlayOutro();
    _run.SecureRun();                                     // the level is won
}

// The stars are saved as soon as the level is won, and shown at its end. So what they are given for may only get better on the way to
// the gate, where a fall takes time and crates still bring coins.
void LevelEnding::CountLevel() {
    LevelRunStarContext now = _run.LevelSoFar();
    now.completed = true;
    now.runTime += SecondsToGate();
    if (_level) {
        now.runTime = std::min(now.runTime, _level->runTime);
        if (now.CoinShare() < _level->CoinShare()) {
            now.coinsCollected = _level->coinsCollected;
            now.totalCoinsAvailable = _level->totalCoinsAvailable;
        }
    }
    _level = now;
}

// At the usual speed, as a dash may end before the gate.
float LevelEnding::SecondsToGate() const {
    auto gate = _lastSegment ? _lastSegment->GetComponent<LevelSegment>() : nullptr;
    float speed = _run.GlobalMoveSpeed();
    for (const char* key : {DashSpeedKey, PushSpeedKey, OverclockPowerUpSO::SourceKey}) speed /= std::max(1.f, _run.SpeedMultiplier(key));
    if (!gate || !_run.GetPlayer() || speed <= 0) return 0;
    return std::max(0.f, gate->GetStartPosition().x - _run.GetPlayer()->SceneObject()->Position().x) / speed;
}

void LevelEnding::PlayOutro() {
    if (_outro) return;
    _outro = FindFirst<OutroSequence>();
    if (_outro && _outro->settings) Guard("OutroSequence", [&] { _outro->Play(_run.GetPlayer()); });
}

// The world stops, and the player runs on out of the screen.
void LevelEnding::CheckLastSegment() {
    auto segment = _lastSegment ? _lastSegment->GetComponent<LevelSegment>() : nullptr;
    IPlayerController* runner = _run.GetPlayer();
    if (!segment || _run.levelGenerator->IsScrollFrozen()) return;
    Vec3 start = segment->GetStartPosition(), end = segment->GetEndPosition(), player = runner->SceneObject()->Position();
    if (player.x < std::min(start.x, end.x)) return;

    _run.SetState(GameplayState::Outro);
    CountLevel();
    _run.SecureRun();                                     // with the coins of the way to the gate
    _run.levelGenerator->SetFreezeScrolling(true);
    _run.PowerUps().ResetAll();
    RunAtNormalSpeed();

    float targetX = std::max(start.x, end.x) + RunOutPast;
    if (Camera* camera = RunCamera()) targetX = std::max(targetX, ViewEdgeX(*camera, 1, RunOutPast));
    float speed = std::max({0.1f, _run.Tuning().baseMoveSpeed, _run.GlobalMoveSpeed()});

    float groundY = segment->GetYAtX(player.x);
    Vec2 probe{Clamp(player.x, std::min(start.x, end.x), std::max(start.x, end.x)), std::max(player.y, groundY)};
    float probeDistance = std::max(RunOutProbeMargin, std::abs(player.y - groundY) + RunOutProbeMargin);
    if (!runner->TryPrepareRunOutGrounding(probe, probeDistance, groundY))
        Logger::LogWarning("[GameplayManager] Ending run-out grounding probe failed; starting run-out from current player position.", Tags::Player);
    runner->StartRunOut(targetX, speed);
}

Routine LevelEnding::CompleteLevel() {
    co_await NextFrame();
    _run.StopScoring();
    RunAtNormalSpeed();

    // Without an ending of its own, the level ends with the segment under the player.
    Ref<GameObject> last = _lastSegment;
    auto playerPlace = [&] { return _run.GetPlayer()->SceneObject()->Position(); };
    if (!last && _run.levelGenerator && _run.GetPlayer())
        if (auto* segment = _run.levelGenerator->GetSegmentForPosition(playerPlace())) last = segment->gameObject;
    auto reached = [&] { return _run.GetPlayer() && !_run.GetPlayer()->IsRunOutActive() && HasPassed(playerPlace().x, last); };   // and is out of view
    auto waits = [&] { return _run.State == GameplayState::Paused || _run.IsPreGamePhase() || _run.fallOutDetector.IsInFallSequence(); };   // for a revive, too
    auto mayEnd = [&] { return !waits() && reached(); };
    for (float runOut = 0; runOut < LongestRunOut && !mayEnd(); co_await NextFrame())
        if (_run.State == GameplayState::Outro) runOut += Time::unscaledDeltaTime;

    Complete();
}

void LevelEnding::OpenTreasure(GameObject* player, TreasureChest* chest) {
    if (_treasure.HasBegun() || _run.lives.IsCaught() || IRun::IsSuspendedState(_run.State)) return;   // the player may have lost in this very step
    _run.SetState(GameplayState::Outro);
    _run.StopScoring();
    if (_run.levelGenerator) _run.levelGenerator->SetFreezeScrolling(true);
    if (IPlayerController* runner = player ? player->GetComponent<IPlayerController>() : _run.GetPlayer()) {
        runner->EnableAutoMode(true);
        runner->EnableMagnet(false);                      // it would take the treasure before anybody sees it
        runner->ForceIdle();
    }

    _run.StopRoutine(_ending);                            // the usual ending, which the treasure replaces
    _firstSegment = _lastSegment = nullptr;
    CountLevel();
    _treasure.Begin(chest);
    PlayOutro();
    _ending = _run.StartRoutine(_treasure.Open(_outro));
}

void LevelEnding::Complete() {
    CountLevel();
    RunResult result = _run.CollectResult(RunEnd::LevelComplete, "completed");
    _run.SetState(GameplayState::LevelComplete);
    _run.PowerUps().ResetAll();                           // usually done at the last segment, which may be missing
    _run.Events.RaiseLevelCompleted();
    Guard("NextLevel", [&] { NextLevel(result); });
    Finish();
}

void LevelEnding::RunAtNormalSpeed() { if (auto* time = TimeManager::Instance.get()) time->SetTimeScale(1); }   // also ends a change of speed in progress

void LevelEnding::Finish() {
    _ending = {};
    _firstSegment = _lastSegment = nullptr;
    _treasure.Finish();
    if (_run.backgroundManager) _run.backgroundManager->HideDim(_run.Tuning().Vfx().backgroundDimFade);
    if (_run.levelGenerator) _run.levelGenerator->SetFreezeScrolling(false);
    RunAtNormalSpeed();
}

void LevelEnding::Cancel() {
    if (!_ending) return;
    _run.StopRoutine(_ending);
    Finish();
}

// ---- the next level ----

void LevelEnding::NextLevel(const RunResult& result) {
    auto& session = RunSessionManager::Ensure();
    session.AddLevelCompleted(_run.RunTime);
    if (result.runIsOver) {
        _run.SetState(GameplayState::GameOver);
        _run.EndRun(result);
        return _run.Events.RaiseGameOver();
    }
    const bool givesStars = SaveStars(result);
    AnalyticsManager::LogLevelComplete(result.levelName, _run.Score, _run.RunTime, result.level.levelIndex);
    session.SetLives(_run.Lives);
    _run.petSpawner.SaveCharge();
    _completed = std::make_unique<const RunResult>(result);
    _run.OnResult(result);
    if (!givesStars || !_run.HasScreen(ScreenNames::LevelComplete)) return ContinueToNextLevel();
    _run.HideScreen(ScreenNames::HUD);
    _run.ShowScreen(ScreenNames::LevelComplete);          // its buttons call ContinueToNextLevel or LeaveRun
}

bool LevelEnding::SaveStars(const RunResult& result) {
    if (result.mode != GameMode::LevelRun || result.runIsOver) return false;   // a lesson is no level of the map
    const LevelRunStarContext& level = result.level;
    const LevelStarConfigSO* config = GameplayManager::GetStarConfigForLevel(level.levelIndex);
    if (!config) {
        Note(Tags::System, "[Stars] Level {0}: no star config found — skipping evaluation.", level.levelIndex);
        return false;
    }
    const int stars = config->Evaluate(level);
    Note(Tags::System, "[Stars] Level {0}: {1}/{2} stars\n  coins: {3}/{4}\n  livesLost: {5}, time: {6:F1}s\n  conditions: {7}", level.levelIndex, stars, config->MaxStars(),
         level.coinsCollected, level.totalCoinsAvailable, level.livesLost, level.runTime, config->DescribeResults(level));
    if (auto* player = PlayerManager::Instance.get()) player->SetLevelStars(level.levelIndex, stars);
    RunSessionManager::Ensure().RecordLevelStars(level.levelIndex, stars, level);
    return true;
}

// The gameplay scene is loaded again, and its new run manager continues the same session.
void LevelEnding::ContinueToNextLevel() {
    if (!_completed) return;
    _completed.reset();
    if (auto* player = PlayerManager::Instance.get()) {
        const int current = player->SelectedLevel(), next = player->GetNextLevelInLoop(current);
        player->SetSelectedLevel(next);
        Note(Tags::Player, "[GameplayManager] Level loop: {0} -> {1}", current, next);
    }
    if (_run.Tuning().levelSpeedIncreasePercent > 0) {
        auto& session = RunSessionManager::Ensure();
        session.ApplyLevelSpeedIncrease(_run.Tuning().levelSpeedIncreasePercent);
        Note(Tags::Player, "[RunSession] Level transition #{0}: speed multiplier now {1:F3}", session.LevelsCompleted, session.LevelSpeedMultiplier);
    }
    _run.RestartLevel();
}

void LevelEnding::LeaveRun() {
    if (const auto completed = std::move(_completed)) _run.EndRun(completed->LeftAfterLevel());
}
