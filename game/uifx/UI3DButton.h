// A button of layers that lie behind each other: they part under the mouse and close up under the finger. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/ui/pointer.h"

class Button;
class SoundEventSO;

class UI3DButton final : public Component, public IHoverHandler, public IPressHandler {
public:
    Vec3 rotation{5, -10, 0};                             // degrees
    Ref<GameObject> backgroundLayer, contentLayer, highlightLayer;
    float layerDepth = 5;                                 // how far the background is behind the content, and the highlight in front of it
    float hoverScale = 1.08f, hoverDepthIncrease = 1.5f;
    Color hoverTint;                                      // the layers reach a third of this tint
    float pressScale = 0.95f, pressDepthDecrease = 0.5f;
    float animationSpeed = 15;                            // ways a second; twice that for a press
    Curve hoverCurve = Curve::EaseInOut();
    Ref<SoundEventSO> hoverSound, clickSound;

    void PlayPopAnimation();
    void PlayShakeAnimation();

    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override { _hovered = _pressed = false; }
    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override { _pressed = false; }

    void Awake() override;
    void Update() override;
    void OnDisable() override;
    void Describe(Fields& f);
private:
    Routine Pop();
    Routine Shake();
    bool IsInteractable() const;
    void SetDepth(float depth);

    Ref<Button> _button;
    Ref<Graphic> _image;
    Color _imageColor;
    Vec3 _baseScale{1, 1, 1};
    bool _hovered = false, _pressed = false;
    float _hover = 0, _press = 0;                         // how far hover and press have come, 0 to 1
};
