// What the character stirs up where it touches the world: the dust of its feet, take-offs and landings, and being hit.
#pragma once
#include "game/core/SoundEventSO.h"
#include "game/player/IPlayerVfxHandler.h"

class ParticleSystem;

class ImpactVfxConfigSO final : public Asset {
public:
    Ref<Template> runDustPrefab;                          // the dust loops
    Ref<Template> jumpPrefab, airJumpPrefab, hitPrefab;

    Ref<Template> landPrefab;                             // its size follows the speed of the fall
    Ref<SoundEventSO> landSound;
    float softLandingSpeed = 8, hardLandingSpeed = 32;    // units per second. A landing that is slower than softLandingSpeed is only a step
    float softLandingSize = 0.6f, hardLandingSize = 1.4f;

    float hitShakeIntensity = 0.35f, hitShakeDuration = 0.2f;
    void Describe(Fields& f);
};

class ImpactVfxHandler final : public IPlayerVfxHandler {
public:
    ImpactVfxHandler(const ImpactVfxConfigSO* config, GameObject* feet) : _config(config), _feet(feet) {}
    void Initialize(const PlayerVfxContext& context) override;
    void Cleanup() override;
    void Update() override;

private:
    void OnJump();
    void OnDoubleJump();
    void OnLand();
    void OnLifeLost();

    Ref<const ImpactVfxConfigSO> _config;
    Ref<GameObject> _feet;
    PlayerVfxContext _context;
    Ref<ParticleSystem> _runDust;
};
