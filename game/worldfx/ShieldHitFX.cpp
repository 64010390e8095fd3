#include "game/worldfx/ShieldHitFX.h"
#include "engine/base/time.h"
#include "engine/draw/renderer.h"
#include <algorithm>

void ShieldHitFX::RegisterHit(Vec3 worldPos, float strength) { RegisterHitLocal(gameObject->ToLocal(worldPos), strength); }

void ShieldHitFX::RegisterHitLocal(Vec3 localPos, float strength) {
    std::shift_right(_hits.begin(), _hits.end(), 1);      // the oldest drops out
    _hits[0] = {localPos, Time::time, Clamp01(strength)};
    _hitCount = std::min(_hitCount + 1, int(_hits.size()));
}

void ShieldHitFX::OnEnable() {
    if (!targetRenderer) targetRenderer = GetComponent<Renderer>();
    _hitCount = 0;
    _formed = Time::time;
}

void ShieldHitFX::LateUpdate() {
    static constexpr struct { ValueName place, time, strength; } Slots[] = {
        {"_HitPos0", "_HitTime0", "_HitStrength0"}, {"_HitPos1", "_HitTime1", "_HitStrength1"},
        {"_HitPos2", "_HitTime2", "_HitStrength2"}, {"_HitPos3", "_HitTime3", "_HitStrength3"}};
    auto age = [](double since) { return float(Time::time - since); };
    if (!targetRenderer) return;
    while (_hitCount > 0 && age(_hits[size_t(_hitCount - 1)].time) > hitLifetime) _hitCount--;

    ShaderValues& values = targetRenderer->block;
    values.SetFloat("_Age", age(_formed));
    values.SetFloat("_HitCount", float(_hitCount));
    for (size_t i = 0; i < size_t(_hitCount); i++) {
        values.SetVector(Slots[i].place, gameObject->ToWorld(_hits[i].localPos));
        values.SetFloat(Slots[i].time, age(_hits[i].time));
        values.SetFloat(Slots[i].strength, _hits[i].strength);
    }
}

COMPONENT(ShieldHitFX)
void ShieldHitFX::Describe(Fields& f) {
    FIELDS(targetRenderer, hitLifetime);
    SHOW(_hitCount);
}
