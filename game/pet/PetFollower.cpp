#include "game/pet/PetFollower.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/physics/physics.h"
#include "game/core/IPlayerController.h"
#include "game/level/ScrollService.h"

namespace {
constexpr float RecordInterval = 0.016f, HistoryMargin = 0.5f;   // seconds
constexpr float DashRecoveryTime = 0.15f, DashDirectFollowSmoothing = 12;
constexpr float UsualSpeed = 8, SlowestSpeed = 1;         // units per second
constexpr float ShortestDelay = 0.001f, SmallestMove = 0.001f;
}

COMPONENT(PetFollower)
ASSET(PetConfigSO)
void PetFollower::Describe(Fields& f) {
    FIELDS(offsetX, offsetY, autoFlipX);
    SHOW(_paused, _delay);
}
void PetConfigSO::Describe(Fields& f) { FIELDS(followOffset, groundLayerMask, autoFlipX, defaultMix); }
void PetConfigSO::OnValidate() { if (!groundLayerMask.bits) groundLayerMask = {"Ground", "Platform"}; }

void PetFollower::Awake() {
    _spriteRenderer = GetComponentInChildren<SpriteRenderer>();
    _lastPosition = gameObject->Position();
}

void PetFollower::Start() {
    if (!_target) if (GameObject* player = FindWithTag("Player")) SetTarget(player);
}

void PetFollower::SetTarget(GameObject* target) {
    ClearTarget();
    _target = target;
    if (!target) return;
    _playerController = target->GetComponent<IPlayerController>();
    if (_playerController) {
        _heard.Add(_playerController->OnJump, this, &PetFollower::HandleJump);
        _heard.Add(_playerController->OnDoubleJump, this, &PetFollower::HandleJump);
        _heard.Add(_playerController->OnLand, this, &PetFollower::HandleLand);
    }
    SnapToTarget();
}

void PetFollower::ClearTarget() {
    _heard.Clear();
    _target = nullptr;
    _playerController = nullptr;
    _history.clear();
}

void PetFollower::ApplyConfig(const PetConfigSO* config) {
    if (!config) return;
    SetOffset(config->followOffset.x, config->followOffset.y);
    autoFlipX = config->autoFlipX;
}

bool PetFollower::IsGrounded() const { return !_playerController || _playerController->IsGrounded(); }

void PetFollower::SnapToTarget() {
    if (!_target) return;
    Vec3 player = _target->Position();
    SnapToPosition({player.x + offsetX, player.y + offsetY, gameObject->Position().z});
}

void PetFollower::SnapToPosition(Vec3 place) {
    _history.clear();
    _offPath = 0;
    gameObject->SetPosition(place);
    _lastPosition = place;
}

// ---- every frame, after the player has moved ----

void PetFollower::LateUpdate() {
    if (_paused || !_target) return;
    float speed = ScrollService::Instance ? ScrollService::Instance->EffectiveSpeed() : UsualSpeed;
    const float path = GetGhostedY();
    _delay = std::abs(offsetX) / std::max(speed, SlowestSpeed);
    _offPath += path - GetGhostedY();
    bool dashing = _playerController && _playerController->IsDashing();
    RideOnGround();
    Record(dashing);

    Vec3 player = _target->Position(), place = gameObject->Position();
    place.x = player.x + offsetX;
    const float nearer = Clamp01(Time::deltaTime * DashDirectFollowSmoothing);
    if (dashing || _dashRecoveryTimer > 0) {
        place.y += (player.y + offsetY - place.y) * nearer;
        _offPath = place.y - offsetY - GetGhostedY();
    } else {
        _offPath *= 1 - nearer;
        place.y = GetGhostedY() + offsetY + _offPath;
    }
    gameObject->SetPosition(place);
    Flip();
    _lastPosition = place;
}

// A lift below the player carries the pet as well.
void PetFollower::RideOnGround() {
    Collider* ground = _playerController ? _playerController->Ground() : nullptr;
    const float height = ground ? ground->gameObject->Position().y : 0, rise = height - std::exchange(_groundHeight, height);
    const bool same = ground == std::exchange(_ground, ground).get();
    for (GhostFrame& frame : _history) if (!same) frame.stands = false; else if (frame.stands) frame.y += rise;
}

// A dash clears the recorded heights: the player is somewhere else after it.
void PetFollower::Record(bool dashing) {
    if (dashing != _wasDashing) {
        _history.clear();
        if (!dashing) _dashRecoveryTimer = DashRecoveryTime;
    }
    _wasDashing = dashing;
    if (_dashRecoveryTimer > 0) _dashRecoveryTimer -= Time::deltaTime;
    if (dashing || Time::time - _lastRecordTime < RecordInterval) return;
    _history.push_back({Time::time, _target->Position().y, IsGrounded()});
    _lastRecordTime = Time::time;
    std::erase_if(_history, [&](auto& frame) { return frame.time < Time::time - _delay - HistoryMargin; });
}

float PetFollower::GetGhostedY() const {
    if (_history.empty()) return _target->Position().y;
    double then = Time::time - _delay;
    auto newer = std::ranges::find_if(_history, [&](auto& frame) { return frame.time > then; });
    if (newer == _history.begin()) return newer->y;
    auto older = newer - 1;
    if (newer == _history.end()) return older->y;
    return Lerp(older->y, newer->y, float((then - older->time) / (newer->time - older->time)));
}

void PetFollower::Flip() {
    float moved = gameObject->Position().x - _lastPosition.x;
    if (autoFlipX && _spriteRenderer && std::abs(moved) > SmallestMove) _spriteRenderer->flipX = moved < 0;
}

Routine PetFollower::Relay(Event<> PetFollower::*event) {
    if (_delay > ShortestDelay) {
        co_await Seconds{_delay};
        if (_paused) co_return;
    }
    (this->*event)();
}
