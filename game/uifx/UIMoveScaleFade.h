// Moves something by `moveBy` while it grows and fades: once, several times or for ever. It starts from where it last ended.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"

class UIMoveScaleFade final : public Component {
public:
    bool playOnEnable = true, useUnscaledTime = true;
    Vec2 moveBy{0, 100}, scaleFrom{1, 1}, scaleTo{1.1f, 1.1f};
    float fromAlpha = 1, toAlpha = 0;
    float duration = 0.5f, delay = 0;                     // the delay comes before each time
    Curve curve;
    bool loop = false;
    int loopCount = -1;                                   // how often it starts again. Below 0, it goes on for ever
    float loopDelay = 0;
    bool disableOnComplete = false, destroyOnComplete = false;

    void Play();
    void Stop() { StopRoutine(_playRoutine); }            // leaves the thing where it is
    void OnEnable() override { if (playOnEnable) Play(); }
    void OnDisable() override { Stop(); }
    void Describe(Fields& f);
private:
    Routine Run();
    RoutineHandle _playRoutine;
};
