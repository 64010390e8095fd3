#include "game/hazards/LaserObstacle.h"
#include "engine/base/time.h"
#include "engine/draw/line.h"
#include "engine/draw/sprite.h"
#include "engine/physics/physics.h"
#include "game/core/IPlayerController.h"
#include "game/core/IRun.h"
#include "game/core/SoundEventSO.h"
#include "game/core/SoundLoop.h"
#include "game/core/calls.h"
#include "game/core/contact.h"

namespace {
constexpr float ChargeTime = 0.8f;                        // seconds before it lights up: enough to see it and to act
constexpr float ChargeWay = 8;                            // units, in the mode Proximity
constexpr float HeardAhead = 14, HeardBehind = 2;         // units from the player
constexpr float GlowWidth = 5;                            // a factor for the beam's width: the line includes the glow around it
constexpr float ColliderPart = 0.8f;                      // a factor for the beam's width
constexpr int BeamOrder = 10;
}

void LaserObstacle::Awake() {
    ObstacleBase::Awake();
    _line = gameObject->GetOrAddComponent<LineRenderer>();
    _line->SetPoints({{}, {}});
    _line->width = beamWidth * (beamMaterial ? GlowWidth : 1);
    _line->color = beamColor;
    _line->material = beamMaterial;
    _line->sortingLayer = "Foreground";
    _line->order = BeamOrder;
    _line->SetEnabled(false);

    auto* beam = new GameObject("BeamCollider", gameObject);
    beam->layer = gameObject->layer;
    _beamCollider = beam->AddComponent<BoxCollider>();
    _beamCollider->isTrigger = true;
    _beamCollider->SetEnabled(false);
    beam->AddComponent<ObstacleTriggerRelay>()->Initialize(this);   // a dashing player may be through before the next frame's raycast

    if (loopSound) {
        _hum = gameObject->AddComponent<SoundLoop>();
        _hum->sound = loopSound;
        _hum->volume = volume;
    }
    if (!impactEffectPrefab) return;
    _impact = Instantiate(impactEffectPrefab.get(), gameObject);
    _impact->SetLocalScale({impactScale, impactScale, impactScale});
    _impact->SetActive(false);
}

// ---- on and off ----

void LaserObstacle::ApplyRuntimeOverrides(const LaserSpawnOverrides& o) {
    if (o.overrideDirection) {
        direction = o.direction;
        customDirection = o.customDirection;
    }
    if (o.overrideMode) mode = o.mode;
    if (o.overrideTiming) {
        activeDuration = o.activeDuration;
        inactiveDuration = o.inactiveDuration;
    }
    if (o.overrideStartPhase) startPhase = o.startPhase;
    if (o.overrideBeamLength) maxBeamLength = o.maxBeamLength;
    Restart();
}

void LaserObstacle::Restart() {
    _time = 0;
    _passed = false;
    SetLaserActive(mode != LaserMode::Pulsing || Phase(0) >= inactiveDuration);
}

void LaserObstacle::SetLaserActive(bool active) {
    _isLaserActive = active;
    if (_hum) _hum->playing = active;
    if (_beamCollider) _beamCollider->SetEnabled(active);
    if (!active && _impact) _impact->SetActive(false);
    if (!active && _line) _line->SetEnabled(false);
}

float LaserObstacle::Phase(float seconds) const {
    float cycle = std::max(activeDuration + inactiveDuration, 0.01f);
    return std::fmod(startPhase * cycle + _time + seconds, cycle);
}

bool LaserObstacle::ShouldBurn(float ahead) const {
    switch (mode) {
        case LaserMode::Continuous: return true;
        case LaserMode::Pulsing: return Phase(0) >= inactiveDuration;
        case LaserMode::Proximity: return _isLaserActive ? ahead <= reactivateOffset || ahead > deactivateDistance : ahead > 0 && ahead <= reactivateOffset;
    }
    return false;
}

bool LaserObstacle::BurnsIn(float seconds) const { return mode != LaserMode::Pulsing || Phase(seconds) >= inactiveDuration; }

float LaserObstacle::Charge(float ahead) const {
    if (mode == LaserMode::Pulsing) return Clamp01(1 - (inactiveDuration - Phase(0)) / ChargeTime);
    return ahead > 0 ? Clamp01(1 - (ahead - reactivateOffset) / ChargeWay) : 0;
}

void LaserObstacle::LateUpdate() {
    _time += Time::deltaTime;
    IRun* run = IRun::Current();
    float ahead = gameObject->Position().x - (run ? run->PlayerTargetX : 0);

    bool burns = ShouldBurn(ahead);
    if (burns != _isLaserActive) {
        SetLaserActive(burns);
        if (burns && ahead < HeardAhead && ahead > -HeardBehind) PlaySfx(activateSound.get());
    }
    if (!std::exchange(_passed, ahead <= 0) && _passed && burns) PlaySfx(passSound.get());

    UpdateBeam();
    ShowBeam(burns ? 1 : Charge(ahead));
}

void LaserObstacle::OnPlayerHit(GameObject* player) {
    if (auto* p = ControllerOf(player); p && _isLaserActive) p->OnHit("laser");
}

// ---- the beam ----

Vec2 LaserObstacle::GetBeamDirection() const {
    switch (direction) {
        case BeamDirection::Down: return {0, -1};
        case BeamDirection::Up: return {0, 1};
        case BeamDirection::Left: return {-1, 0};
        case BeamDirection::Right: return {1, 0};
        case BeamDirection::Custom: return Normalized(customDirection);
    }
    return {};
}

Bounds LaserObstacle::BeamBounds() const {
    Vec3 half{beamWidth / 2, beamWidth / 2};
    Bounds area;
    for (Vec2 end : {_origin, _end}) {
        area.Add(Vec3(end) - half);
        area.Add(Vec3(end) + half);
    }
    return area;
}

void LaserObstacle::UpdateBeam() {
    Vec2 way = GetBeamDirection();
    _origin = (gameObject->Position() + gameObject->Rotation() * Vec3(originOffset)).xy();

    static std::array<RayHit, 8> hits;
    int count = Raycast(_origin, way, maxBeamLength, collisionLayers, hits);
    const RayHit* struck = nullptr;
    for (int i = count; i-- > 0;) if (!hits[size_t(i)].collider->gameObject->IsChildOf(gameObject)) struck = &hits[size_t(i)];
    float length = struck ? struck->distance : maxBeamLength;
    _end = _origin + way * length;

    float angle = AngleOf(way);
    _beamCollider->gameObject->SetPosition(Vec3((_origin + _end) / 2));
    _beamCollider->gameObject->SetRotation(Quat::Angle(angle));
    _beamCollider->size = {length, beamWidth * ColliderPart};
    if (head) head->SetRotation(Quat::Angle(angle + 90));

    GameObject* player = struck && _isLaserActive ? TouchingPlayer(*struck->collider) : nullptr;
    if (_impact) {
        _impact->SetActive(_isLaserActive && struck && !player);
        if (struck) {
            _impact->SetPosition(_end);
            _impact->SetRotation(Quat::Angle(AngleOf(struck->normal)));
        }
    }
    if (player) OnPlayerHit(player);
}

void LaserObstacle::ShowBeam(float charge) {
    if (lamp) {
        lamp->gameObject->SetLocalScale({charge, charge, 1});
        lamp->color.a = charge;
    }
    _line->SetEnabled(_isLaserActive || (charge > 0 && beamMaterial));
    _line->SetPoints({_origin, _end});
    _line->block.SetColor("_Color", beamColor);
    _line->block.SetColor("_CoreColor", coreColor);
    _line->block.SetFloat("_Intensity", beamIntensity);
    _line->block.SetFloat("_Charge", charge);
    _line->block.SetFloat("_Length", Length(_end - _origin) / _line->width);
}

COMPONENT(LaserObstacle)
void LaserObstacle::Describe(Fields& f) {
    FIELDS(mode, direction, customDirection, maxBeamLength, beamWidth, collisionLayers, originOffset, beamMaterial, beamColor, coreColor, beamIntensity,
           impactEffectPrefab, impactScale, head, lamp, activateSound, passSound, loopSound, volume, activeDuration, inactiveDuration, startPhase, deactivateDistance,
           reactivateOffset);
    SHOW(_isLaserActive);
}
