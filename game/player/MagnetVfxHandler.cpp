#include "game/player/MagnetVfxHandler.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "game/core/VfxSpawner.h"

ASSET(MagnetWaveConfigSO)
void MagnetWaveConfigSO::Describe(Fields& f) {
    FIELDS(wavePrefab, waveCount, spawnInterval, waveDuration, startRadius, endRadius, startAlpha, endAlpha, fadeInTime, startScale, endScale);
}

void MagnetVfxHandler::Initialize(const PlayerVfxContext& context) {
    _context = context;
    if (_context.Player) _context.Player->OnMagnetToggled.Add(this, &MagnetVfxHandler::SetActive);
}

void MagnetVfxHandler::SetActive(bool active) {
    _isActive = active;
    _timer = 0;
    if (active) return;
    for (auto& wave : _activeWaves) if (wave.object) VfxSpawner::Return(wave.object.get());
    _activeWaves.clear();
}

void MagnetVfxHandler::Update() {
    if (!_isActive || !_config || !_config->wavePrefab || !_context.Player) return;
    if (Time::timeScale == 0) return;                     // slow motion doesn't slow the waves, but nothing moves behind a pause menu
    float deltaTime = Time::unscaledDeltaTime;
    if ((_timer += deltaTime) >= _config->spawnInterval) {
        _timer = 0;
        SpawnRing();
    }
    std::erase_if(_activeWaves, [&](WaveInstance& wave) { return !Advance(wave, deltaTime); });
}

void MagnetVfxHandler::SpawnRing() {
    for (int i = 0; i < _config->waveCount; i++) {
        GameObject* object = VfxSpawner::Spawn(_config->wavePrefab.get(), _context.VfxParent.get());
        if (!object) return;
        float angle = 360 / float(_config->waveCount) * float(i);
        object->SetRotation(Quat::Angle(angle - 90));
        _activeWaves.push_back({object, object->GetComponent<SpriteRenderer>(), angle, 0});
    }
}

bool MagnetVfxHandler::Advance(WaveInstance& wave, float deltaTime) {
    const MagnetWaveConfigSO& c = *_config;
    wave.Time += deltaTime;
    if (!wave.object) return false;
    if (wave.Time >= c.waveDuration) {
        VfxSpawner::Return(wave.object.get());
        return false;
    }
    float t = Clamp01(wave.Time / c.waveDuration);
    Vec3 center = _context.Player->SceneObject()->Position() + Vec3{0, _context.Player->GetMagnetYOffset()};
    wave.object->SetPosition(center + DirectionAt(wave.Angle) * Lerp(c.startRadius, c.endRadius, t));
    wave.object->SetLocalScale(Lerp(c.startScale, c.endScale, t));
    if (wave.face) wave.face->color.a = wave.Time < c.fadeInTime ? c.startAlpha * wave.Time / c.fadeInTime
                                      : Lerp(c.startAlpha, c.endAlpha, Clamp01((wave.Time - c.fadeInTime) / (c.waveDuration - c.fadeInTime)));
    return true;
}
