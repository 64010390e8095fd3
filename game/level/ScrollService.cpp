#include "game/level/ScrollService.h"
#include "engine/base/time.h"
#include "engine/draw/particles.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/level/LevelGenerator.h"

namespace {
constexpr int MilestoneLength = 100;
bool IsFrozen() { return LevelGenerator::Instance && LevelGenerator::Instance->IsScrollFrozen(); }
}

void ScrollService::Initialize(float initialBaseSpeed) {
    if (_initialized) return Logger::LogWarning("[ScrollService] Already initialized.", Tags::System);
    _baseSpeed = initialBaseSpeed;
    _sessionStartTime = Time::unscaledTime;
    _initialized = true;
    Instance = this;
}

void ScrollService::OnDestroy() {
    ParticleSystem::worldMotion = {};
}

void ScrollService::Update() {
    if (!_initialized || _paused) return;
    _lastFrameDelta = IsFrozen() ? 0 : Time::smoothDeltaTime * EffectiveSpeed();
    MoveTo(_distance + _lastFrameDelta);
    ParticleSystem::worldMotion = {IsFrozen() ? 0 : -EffectiveSpeed(), 0};
}

void ScrollService::MoveTo(double distance) {
    int from = int(_distance / MilestoneLength), to = int(distance / MilestoneLength);
    _distance = distance;
    if (from >= to || _lastMilestone >= to) return;
    _lastMilestone = to;
    OnDistanceMilestone(float(to * MilestoneLength));
}

void ScrollService::AddDistance(float value) { if (value != 0) MoveTo(std::max(0., _distance + value)); }

void ScrollService::ResetDistanceOnly() {
    _distance = 0;
    _lastMilestone = -1;
}

void ScrollService::ResetDistance() {
    ResetDistanceOnly();
    _paused = false;
    _sessionStartTime = Time::unscaledTime;
}

void ScrollService::SetSpeed(float value) {
    if (Approximately(value, _baseSpeed)) return;
    _baseSpeed = std::max(0.f, value);
    OnSpeedChanged(_baseSpeed);
}

void ScrollService::Pause() {
    if (_paused) return;
    _lastFrameDelta = 0;                                  // so that everything that moves by it stops at once
    ParticleSystem::worldMotion = {};
    _paused = true;
    OnPauseStateChanged(true);
}

void ScrollService::Resume() {
    if (!_paused) return;
    _paused = false;
    OnPauseStateChanged(false);
}

void ScrollService::OnGameplayStateChanged(GameplayState state) {
    using enum GameplayState;
    switch (state) {
        case Intro: case PreGame: case Playing: case EndingApproach: case Outro: return Resume();
        case Paused: case Continue: case GameOver: case LevelComplete: return Pause();
        default: return;
    }
}

float ScrollService::SessionTime() const { return float(Time::unscaledTime - _sessionStartTime); }

float ScrolledDistance() { return ScrollService::Instance ? ScrollService::Instance->Distance() : 0; }
float WorldStep() { return ScrollService::Instance ? ScrollService::Instance->LastFrameDelta() : 0; }
float WorldSpeed() { return ScrollService::Instance ? ScrollService::Instance->EffectiveSpeed() : 0; }
bool WorldMoves() {
    if (!ScrollService::Instance || IsFrozen()) return false;
    return IRun::Current() ? IRun::Current()->ShouldSimulateWorld() : !ScrollService::Instance->IsPaused();
}

COMPONENT(ScrollService)
void ScrollService::Describe(Fields& f) { FIELDS(_baseSpeed); SHOW(_lastFrameDelta, _paused); }
