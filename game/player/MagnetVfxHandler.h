// Waves that run in towards the character while its magnet is on.
#pragma once
#include "game/player/IPlayerVfxHandler.h"
#include <vector>

class SpriteRenderer;

class MagnetWaveConfigSO final : public Asset {
public:
    Ref<Template> wavePrefab;                             // a single wave, whose upper side is turned outwards
    int waveCount = 3;                                    // the number of waves in a ring
    float spawnInterval = 0.25f, waveDuration = 0.7f;     // seconds
    float startRadius = 2.5f, endRadius = 0.5f;
    float startAlpha = 0.7f, endAlpha = 0;
    float fadeInTime = 0.15f;
    Vec3 startScale{1, 1, 1}, endScale{0, 0, 0};
    void Describe(Fields& f);
};

class MagnetVfxHandler final : public IPlayerVfxHandler {
public:
    explicit MagnetVfxHandler(const MagnetWaveConfigSO* config) : _config(config) {}
    void Initialize(const PlayerVfxContext& context) override;
    void Cleanup() override { SetActive(false); }
    void Update() override;
    void SetActive(bool active);

private:
    struct WaveInstance {
        Ref<GameObject> object;
        Ref<SpriteRenderer> face;
        float Angle;                                      // degrees on the ring
        float Time;                                       // seconds since it appeared
    };
    void SpawnRing();
    bool Advance(WaveInstance& wave, float deltaTime);    // returns false if the wave's time is over

    Ref<const MagnetWaveConfigSO> _config;
    PlayerVfxContext _context;
    bool _isActive = false;
    float _timer = 0;                                     // seconds since the last ring
    std::vector<WaveInstance> _activeWaves;
};
