// Animates a number along a curve. Its owner calls Tick and uses the value.
#pragma once
#include "engine/base/curve.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

class CameraZoom : public Component {
public:
    static constexpr float MaxZoomStep = 0.1f;            // in seconds. It keeps a hitch from swallowing the movement

    void StartZoom(float from, float to, float duration, const Curve& curve = Curve(), float delay = 0, std::function<void()> onComplete = {});
    void StopZoom(bool invokeComplete);
    void SkipZoom();                                      // jumps to the end of the movement
    std::optional<float> Tick(float deltaTime);           // returns the new value, or nothing if it isn't running
    bool IsActive() const { return _active || _delayTimer > 0; }

    float CurrentValue = 0;
    Event<> OnZoomStarted, OnZoomCompleted, OnZoomSkipped;
    void Describe(Fields& f);
private:
    bool Stop();                                          // false when it did not run
    void Complete();
    bool _active = false;
    float _from = 0, _to = 0, _duration = 0, _elapsed = 0, _delayTimer = 0;
    Curve _curve;
    std::function<void()> _onComplete;
};
