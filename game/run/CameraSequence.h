// What the start and the end of a level have in common: the camera moves towards it or away, and things happen meanwhile.
#pragma once
#include "engine/base/curve.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Camera;
class CameraZoom;

class CameraSequence : public Component {
public:
    Ref<Camera> targetCamera;                             // it is moved when there is no camera manager
    bool autoFindCamera = true;

    bool IsPlaying() const;                               // also true during the delay
    float CurrentZ() const;

    void Awake() override { FindCamera(); }
    void Update() override;
    void Describe(Fields& f);
protected:
    bool FindCamera();
    void Move(float startZ, float endZ, float duration, const Curve& curve, bool useUnscaledTime, float delay, std::function<void()> onComplete);
    void StopMoving();                                    // stops without raising OnArrived
    void SkipMoving();                                    // jumps to the end of the movement

    virtual void OnSetOff() = 0;                          // called after the delay, but not if it is skipped before
    virtual void OnStep() {}                              // called in every frame, also during the delay
    virtual void OnArrived() = 0;
    float _elapsed = 0;                                   // seconds, the delay included
private:
    void HandleStart() { OnSetOff(); }
    void ApplyZ(float z);
    void Finish(float endZ);

    Ref<CameraZoom> _zoom;
    bool _unscaled = true;
    std::function<void()> _onComplete;
};
