#include "game/pet/PetGroundDetector.h"
#include "engine/base/time.h"
#include "engine/physics/physics.h"

static constexpr float ShortestFrame = 0.0001f;           // seconds

COMPONENT(PetGroundDetector)
ASSET(PetViewConfigSO)
void PetGroundDetector::Describe(Fields& f) {
    FIELDS(groundLayerMask, probeRadius, probeDistance, probeYOffset, jumpUpThreshold, jumpDownThreshold);
    SHOW(_isGrounded, _verticalVelocity);
}
void PetViewConfigSO::Describe(Fields& f) {
    FIELDS(groundLayerMask, groundProbeRadius, groundProbeDistance, groundProbeYOffset, jumpUpVelocityThreshold, jumpDownVelocityThreshold);
}

void PetGroundDetector::ApplyConfig(const PetViewConfigSO* config) {
    if (!config) return;
    groundLayerMask = config->groundLayerMask.bits ? config->groundLayerMask : LayerMask{"Ground"};
    probeRadius = config->groundProbeRadius;
    probeDistance = config->groundProbeDistance;
    probeYOffset = config->groundProbeYOffset;
    jumpUpThreshold = config->jumpUpVelocityThreshold;
    jumpDownThreshold = config->jumpDownVelocityThreshold;
}

void PetGroundDetector::Awake() {
    if (!groundLayerMask.bits) groundLayerMask = {"Ground"};
    _lastY = gameObject->Position().y;
}

void PetGroundDetector::Update() {
    _wasGrounded = _isGrounded;
    std::array<RayHit, 1> ground;
    Vec2 place = gameObject->Position().xy();
    _isGrounded = CircleCast(place - Vec2{0, std::max(0.f, probeYOffset)}, probeRadius, {0, -1}, probeDistance, groundLayerMask, ground) > 0;
    if (Time::deltaTime >= ShortestFrame) _verticalVelocity = (place.y - std::exchange(_lastY, place.y)) / Time::deltaTime;
}
