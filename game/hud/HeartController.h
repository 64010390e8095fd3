// One heart of the HUD: it pops, and flickers when it is lost. On real time.
#pragma once
#include "engine/base/curve.h"
#include "engine/scene/component.h"
#include <functional>

class GlitchController;
class Image;
class Material;
class SoundEventSO;

class HeartController final : public Component {
public:
    void Show();
    void Hide(bool instant);                              // without `instant`, the heart flickers before
    void PlayGlitch();                                    // flickers for a moment
    void EnableGlitch();
    void DisableGlitch();
    void PlayPopAnimation() { PlayPopAnimation(popScale, popDuration); }
    void PlayPopAnimation(float scale, float duration);
    void SetAlpha(float alpha);
    Image* GetImage() const { return heartImage.get(); }

    void Awake() override;
    void Describe(Fields& f);

private:
    Routine Glitch(std::function<void()> then);
    void Vanish();

    Ref<Image> heartImage;
    Ref<Material> glitchMaterial;                         // for heartImage. Without it, the image keeps its own
    Ref<GlitchController> glitchController;
    float popDuration = 0.2f, popScale = 1.3f;
    Curve popCurve = Curve::EaseInOut();                  // the curve of each half of a pop
    float glitchDuration = 0.2f;
    Ref<SoundEventSO> popSound, hideSound;

    Vec3 _baseScale{1, 1, 1};
    RoutineHandle _pop;
};
