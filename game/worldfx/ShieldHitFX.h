// Shows on a shield where it was hit: its shader draws rings around the last four hits. The shader gets all times as seconds that
// have passed since.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include <array>

class Renderer;

class ShieldHitFX final : public Component {
public:
    Ref<Renderer> targetRenderer;                         // none: the one beside it
    float hitLifetime = 1.25f;                            // seconds

    void RegisterHit(Vec3 worldPos, float strength);      // `strength` is from 0 to 1
    void RegisterHitLocal(Vec3 localPos, float strength);

    void OnEnable() override;                             // restarts the animation in which the shield forms
    void LateUpdate() override;
    void Describe(Fields& f);
private:
    struct Hit { Vec3 localPos; double time; float strength; };
    std::array<Hit, 4> _hits;                             // the newest hit comes first
    int _hitCount = 0;
    double _formed = 0;                                   // in game time
};
