// Draws the collapsing wall as a glowing line at its place on the screen.
#pragma once
#include "engine/draw/sprite.h"

class CollapseChaser;
class SoundEventSO;

class CollapseVisualController : public Component {
public:
    // The chaser belongs to the run manager, which destroys this object before it.
    void Initialize(CollapseChaser* chaser);
    void OnChaserBegin();
    static CollapseVisualController* CreateDefault(CollapseChaser* chaser);

    Ref<GameObject> visualRoot;                           // the object that is moved. If empty, it is this one
    Ref<SpriteRenderer> mainSprite, glowSprite;
    Color normalColor{0.6f, 0, 1, 1}, warningColor{1, 0.5f, 0, 1}, criticalColor{1, 0, 0, 1};
    Ref<SoundEventSO> warningSound;                       // it plays as the wall comes near
    float glowAlpha = 0.3f;
    float lineHeight = 20, coreWidth = 0.15f, glowWidth = 1.2f;   // sizes of the default line
    float pulseSpeed = 5, pulseMinScale = 0.6f, pulseMaxScale = 1.5f;   // how the glow pulses while the wall is near
    float fixedY = 0;                                     // only used without a camera manager
    float positionSmoothTime = 0.05f;

    void LateUpdate() override;
    void OnDestroy() override { _chaser = nullptr; }
    void Describe(Fields& f);
private:
    void SetVisible(bool visible);
    void GiveAlarm(bool warning);
    float CameraY() const;

    const CollapseChaser* _chaser = nullptr;
    float _xVelocity = 0;
    bool _visible = false;
    Vec3 _glowBaseScale{1, 1, 1};
};
