// The charge of the pet's special. A full bar flashes, and its icon pulses until the special begins.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class GameObject;
class Image;
class PetController;
class RectTransform;
class Slider;
class SoundEventSO;

class HUDPetModule final : public Component {
public:
    void TryAttachPet();                                  // finds the run's pet, if there is one
    void Cleanup();

    void Awake() override;
    void Update() override;
    void OnDisable() override { Cleanup(); }
    void Describe(Fields& f);

private:
    void OnChargeChanged(float value01);
    void OnSpecialStarted() { ShowCTA(false); }
    void OnSpecialFinished();
    void ShowCharge(float way);
    void SetFull(bool full);
    void ShowCTA(bool shown);
    Routine PulseBar();
    Routine PulseIcon();

    Ref<RectTransform> barRoot, readyIcon;                // barRoot pulses. By default, it is what holds the bar
    Ref<Image> fillImage, petIcon;
    Ref<Slider> legacySlider;                             // the bar, when there is no fillImage
    bool smooth = true;                                   // false: the bar jumps to a new value
    bool flashOnFull = true;                              // it pulses, in fullColor
    Color fullColor{1, 0.95f, 0.4f, 1};
    float lerpSpeed = 8;                                  // the higher, the faster: the bar reaches a new value in 1 / lerpSpeed seconds
    float pulseScale = 1.12f, pulseDuration = 0.25f;      // how the bar pulses. The duration is that of each half
    int pulseLoops = 2;
    float ctaPulseScale = 1.15f, ctaPulseDuration = 0.35f;   // how readyIcon pulses
    Ref<SoundEventSO> readySfx;

    Subscriptions _heard;
    Ref<PetController> _petController;
    Ref<Image> _fill;                                     // the part of the bar that takes fullColor
    Color _defaultColor;
    Vec3 _defaultScale{1, 1, 1};
    float _from = 0, _target = 0, _way = 1;               // the bar's last and next value, and the progress between them
    bool _wasFull = false;
    RoutineHandle _barPulse, _iconPulse;
};
