// Detects the ground below the pet, and how fast the pet rises or falls.
#pragma once
#include "engine/scene/assets.h"

class PetViewConfigSO final : public Asset {
public:
    LayerMask groundLayerMask;                            // if empty, it is the layer Ground
    float groundProbeRadius = 0.35f, groundProbeDistance = 0.15f, groundProbeYOffset = 0.02f;
    float jumpUpVelocityThreshold = 0.1f, jumpDownVelocityThreshold = -0.1f;
    void Describe(Fields& f);
};

class PetGroundDetector final : public Component {
public:
    bool IsGrounded() const { return _isGrounded; }
    bool WasGrounded() const { return _wasGrounded; }     // tells how it was a frame ago
    bool JustLanded() const { return _isGrounded && !_wasGrounded; }
    bool JustLeftGround() const { return !_isGrounded && _wasGrounded; }
    float VerticalVelocity() const { return _verticalVelocity; }
    bool IsMovingUp() const { return _verticalVelocity > jumpUpThreshold; }
    bool IsMovingDown() const { return _verticalVelocity < jumpDownThreshold; }
    void ApplyConfig(const PetViewConfigSO* config);      // nullptr changes nothing

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    LayerMask groundLayerMask;                            // if empty, it is the layer Ground
    float probeRadius = 0.35f, probeDistance = 0.15f;     // a disc of that radius is cast down this far
    float probeYOffset = 0.02f;                           // the disc starts this far below the pet's position
    float jumpUpThreshold = 0.1f, jumpDownThreshold = -0.1f;   // units per second

    float _lastY = 0, _verticalVelocity = 0;
    bool _isGrounded = false, _wasGrounded = false;
};
