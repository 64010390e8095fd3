// How a level ends: the ending segments come, the player runs out of the last one by itself, and the next level begins.
#include "engine/draw/camera.h"
#include "game/camera/CameraManager.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/SegmentTagSO.h"
#include "game/player/IPlayerController.h"
#include "game/run/GameplayConfigSO.h"
#include "game/run/GameplayManager.h"
#include "game/run/RunSessionManager.h"

namespace {
constexpr int CoveragePasses = 5;                         // enough to place all ending segments at once
constexpr float RunOutPast = 2;                           // the player runs this far past the end, and out of view
constexpr float RunOutProbeMargin = 2;
constexpr float UnmeasuredLength = 20;                    // of an object that is no level segment
constexpr float PassedSlack = 0.01f;

void RunAtNormalSpeed() {
    auto* time = TimeManager::Instance.get();
    if (!time) return;
    time->StopSmoothTransition();
    time->SetTimeScale(1);
}

// Gone back to its pool counts as passed.
bool HasPassed(float x, const Ref<GameObject>& segment) {
    if (!segment || !segment->ActiveInHierarchy()) return true;
    auto* measured = segment->GetComponent<LevelSegment>();
    float end = measured ? measured->GetEndPosition().x : segment->Position().x + UnmeasuredLength;
    return x >= end - PassedSlack;
}
}

// ---- what the level generator tells ----

void GameplayManager::HandleSegmentSpawned(GameObject* segment) {
    if (levelGenerator->AreEndingSequencesActive() || levelGenerator->IsSpawningEndingSegment) _lastEndingSegment = segment;

    auto* session = RunSessionManager::Instance.get();
    if (!session) return;
    session->IncrementSegmentsSpawned();
    auto* data = segment->GetComponent<LevelSegment>();
    if (!data || !data->segmentTag) return;
    auto* sequences = levelGenerator->SequenceController();
    session->TrackHardStreak(sequences ? sequences->ConsecutiveHard() : 0);
    if (data->segmentTag->IsBreather()) session->IncrementBreathers();
    session->SetCurrentSegment(data->segmentTag->name, levelGenerator->GetPrefabName(segment));
}

void GameplayManager::HandleSegmentRemoved(GameObject* segment) {
    if (_lastEndingSegment == segment) _lastEndingSegment = nullptr;
}

void GameplayManager::HandleContentExhausted() {
    if (_ending) return;
    Logger::LogInfo("[GameplayManager] Content exhausted — starting level-complete flow.", Tags::System);
    SetState(GameplayState::EndingApproach);
    _ending = StartRoutine(CompleteLevel());
}

// ---- the ending ----

void GameplayManager::OnLevelComplete() {
    if (_ending) return;
    SetState(GameplayState::EndingApproach);
    if (levelGenerator) {
        levelGenerator->TrimSegmentsAheadOfPlayer(1);
        levelGenerator->TriggerEndingSequences();
        for (int i = 0; i < CoveragePasses; i++) levelGenerator->ForceForwardCoverage();
    }
    _ending = StartRoutine(CompleteLevel());
}

// The world stops, and the player runs on out of the screen.
void GameplayManager::CheckLastEndingSegment() {
    auto* segment = _lastEndingSegment ? _lastEndingSegment->GetComponent<LevelSegment>() : nullptr;
    if (!segment || !_player || levelGenerator->IsScrollFrozen() || fallOutDetector.IsInFallSequence()) return;
    Vec3 start = segment->GetStartPosition(), end = segment->GetEndPosition(), player = _player->SceneObject()->Position();
    if (player.x < std::min(start.x, end.x)) return;

    SetState(GameplayState::Outro);
    levelGenerator->SetFreezeScrolling(true);
    RunAtNormalSpeed();

    float targetX = std::max(start.x, end.x) + RunOutPast;
    Camera* camera = CameraManager::Instance ? CameraManager::Instance->GameplayCam() : nullptr;
    if (!camera) camera = Camera::Main();
    if (camera) targetX = std::max(targetX, camera->ViewportToWorld({1, 0.5f, std::abs(camera->gameObject->Position().z) + RunOutPast}).x);
    float speed = std::max({0.1f, Tuning().baseMoveSpeed, GlobalMoveSpeed()});

    float groundY = segment->GetYAtX(player.x);
    Vec2 probe{Clamp(player.x, std::min(start.x, end.x), std::max(start.x, end.x)), std::max(player.y, groundY)};
    float probeDistance = std::max(RunOutProbeMargin, std::abs(player.y - groundY) + RunOutProbeMargin);
    if (!_player->TryPrepareRunOutGrounding(probe, probeDistance, groundY))
        Logger::LogWarning("[GameplayManager] Ending run-out grounding probe failed; starting run-out from current player position.", Tags::Player);
    _player->StartRunOut(targetX, speed);
}

Routine GameplayManager::CompleteLevel() {
    co_await NextFrame();
    _scoringActive = false;
    RunAtNormalSpeed();

    // Without an ending of its own, the level ends with the segment under the player.
    Ref<GameObject> last = _lastEndingSegment;
    if (!last && levelGenerator && _player)
        if (auto* segment = levelGenerator->GetSegmentForPosition(_player->SceneObject()->Position())) last = segment->gameObject;
    auto reached = [&] { return _player && HasPassed(_player->SceneObject()->Position().x, last); };
    while (IsPreGamePhase() || fallOutDetector.IsInFallSequence() || !reached()) co_await NextFrame();   // not without lives or out of the level

    SetState(GameplayState::LevelComplete);
    Events.RaiseLevelCompleted();
    Guard("NextLevel", [&] { NextLevel(); });
    FinishEnding();
}

void GameplayManager::FinishEnding() {
    _ending = {};
    _lastEndingSegment = nullptr;
    if (levelGenerator) levelGenerator->SetFreezeScrolling(false);
    RunAtNormalSpeed();
}

void GameplayManager::CancelEnding() {
    if (!_ending) return;
    StopRoutine(_ending);
    FinishEnding();
}

// ---- and on ----

void GameplayManager::NextLevel() {
    if (auto* session = RunSessionManager::Instance.get()) {
        session->AddLevelCompleted(RunTime);
        session->SetLives(Lives);
    }
    ContinueToNextLevel();
}

// The gameplay scene is loaded anew, and its run manager goes on with the same session.
void GameplayManager::ContinueToNextLevel() {
    if (auto* session = RunSessionManager::Instance.get()) session->ApplyLevelSpeedIncrease(Tuning().levelSpeedIncreasePercent);
    HideScreen("HUD");
    ShowScreen("Loading", "Gameplay");
}

void GameplayManager::RestartLevel() {
    HideScreen("HUD");
    ShowScreen("Loading", "Gameplay");
}
