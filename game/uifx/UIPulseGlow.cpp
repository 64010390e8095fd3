// Lets a graphic swell and fade evenly, for ever.
#include "engine/base/time.h"
#include "engine/ui/graphic.h"
#include "game/core/Swing.h"

class UIPulseGlow final : public Component {
public:
    Ref<Graphic> target;                                  // these two default to the object's own
    Ref<GameObject> scaleTarget;
    float minAlpha = 0.45f, maxAlpha = 1, minScale = 1, maxScale = 1.05f;
    float speed = 2.2f, phaseOffset = 0;                  // radians a second; seconds

    void OnEnable() override {
        if (!target) target = GetComponent<Graphic>();
        if (!scaleTarget) scaleTarget = gameObject;
        _baseScale = scaleTarget->LocalScale();
    }
    void Update() override {
        const float part = Swing((Time::realtime + phaseOffset) * speed);
        if (target) target->color.a = Lerp(minAlpha, maxAlpha, part);
        scaleTarget->SetLocalScale(_baseScale * Lerp(minScale, maxScale, part));
    }
    void OnDisable() override { if (scaleTarget) scaleTarget->SetLocalScale(_baseScale); }
    void Describe(Fields& f) { FIELDS(target, scaleTarget, minAlpha, maxAlpha, minScale, maxScale, speed, phaseOffset); }
private:
    Vec3 _baseScale;
};
COMPONENT(UIPulseGlow)
