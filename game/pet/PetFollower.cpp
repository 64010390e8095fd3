#include "game/pet/PetFollower.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/physics/physics.h"
#include "game/core/IPlayerController.h"
#include "game/level/ScrollService.h"

namespace {
constexpr float UsualSpeed = 8, SlowestSpeed = 1;         // units per second: without a world that scrolls, and when it hardly does
constexpr float FastestMove = 40;                         // units per second, up or down: neither the player nor a lift is faster
constexpr float SmallestMove = 0.001f;
constexpr float VisibleHeight = 0.1f;                     // units: whoever is less above the ground seems to stand on it
}

COMPONENT(PetFollower)
ASSET(PetConfigSO)
void PetFollower::Describe(Fields& f) {
    FIELDS(offsetX, offsetY, autoFlipX);
    SHOW(_paused);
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
    _path.clear();
}

void PetFollower::ApplyConfig(const PetConfigSO* config) {
    if (!config) return;
    SetOffset(config->followOffset.x, config->followOffset.y);
    autoFlipX = config->autoFlipX;
}

bool PetFollower::IsGrounded() const { return !_playerController || _playerController->IsGrounded(); }
bool PetFollower::IsAbovePlayer() const { return _target && gameObject->Position().y > _target->Position().y + offsetY + VisibleHeight; }

void PetFollower::SnapToTarget() {
    if (!_target) return;
    Vec3 player = _target->Position();
    SnapToPosition({player.x + offsetX, player.y + offsetY, gameObject->Position().z});
}

void PetFollower::SnapToPosition(Vec3 place) {
    _path.clear();
    _height = place.y - offsetY - _carried;
    if (_target) _playerX = _target->Position().x;
    gameObject->SetPosition(place);
    _lastPosition = place;
}

// ---- every frame, after the player has moved ----

void PetFollower::LateUpdate() {
    if (!_target || !(Time::deltaTime > 0)) return;
    RideOnGround();
    Record();
    _height = MoveTowards(_height, PathHeight(), FastestMove * Time::deltaTime);
    if (_paused) return;
    gameObject->SetPosition({_target->Position().x + offsetX, _height + _carried + offsetY, gameObject->Position().z});
    Flip();
    _lastPosition = gameObject->Position();
}

// Moving ground carries the pet with the player, and then on until the pet gets to the place where he left it: what falls after a jump
// doesn't take the pet along. Ground that jumps to another height has been left behind: its object is used again further on.
void PetFollower::RideOnGround() {
    Collider* ground = _playerController ? _playerController->Ground() : nullptr;
    const float height = ground ? ground->gameObject->Position().y : 0, rise = height - std::exchange(_groundHeight, height);
    if (IsGrounded()) _leftGroundAt = _way;
    const bool isSame = ground == std::exchange(_ground, ground);
    if (isSame && PlaceOnPath() <= _leftGroundAt && std::abs(rise) < FastestMove * Time::deltaTime) _carried += rise;
}

// On the screen the player hardly moves; the road does.
void PetFollower::Record() {
    const Vec3 player = _target->Position();
    const float road = ScrollService::Instance ? WorldStep() : UsualSpeed * Time::deltaTime;
    _way += std::max(road + player.x - std::exchange(_playerX, player.x), SlowestSpeed * Time::deltaTime);
    _path.push_back({_way, player.y - (_playerController ? _playerController->SunkBy() : 0) - _carried});
    while (_path.size() > 1 && _path[1].way <= PlaceOnPath()) _path.erase(_path.begin());
}

float PetFollower::PathHeight() const {
    const Step &older = _path.front(), &newer = _path[_path.size() > 1 ? 1 : 0];
    const float share = newer.way > older.way ? Clamp01(float((PlaceOnPath() - older.way) / (newer.way - older.way))) : 0;
    return Lerp(older.y, newer.y, share);
}

void PetFollower::Flip() {
    float moved = gameObject->Position().x - _lastPosition.x;
    if (autoFlipX && _spriteRenderer && std::abs(moved) > SmallestMove) _spriteRenderer->flipX = moved < 0;
}

// The pet jumps and lands where the player did.
Routine PetFollower::Relay(Event<> PetFollower::*event) {
    const double there = _way + std::abs(offsetX);
    auto arrived = [&] { return _way >= there; };
    if (!arrived()) {
        co_await Until(arrived);
        if (_paused) co_return;
    }
    (this->*event)();
}
