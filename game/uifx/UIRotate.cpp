// Turns something on the canvas for ever. On real time.
#include "engine/base/time.h"
#include "engine/scene/object.h"

class UIRotate final : public Component {
public:
    Ref<GameObject> targetRect;                           // none: its own object
    float rotationSpeed = 60;                             // degrees a second
    bool clockwise = true;
    void Update() override {
        GameObject* o = targetRect ? targetRect.get() : gameObject;
        o->SetLocalRotation(o->LocalRotation() * Quat::Angle((clockwise ? -1 : 1) * rotationSpeed * Time::unscaledDeltaTime));
    }
    void Describe(Fields& f) { FIELDS(targetRect, rotationSpeed, clockwise); }
};
COMPONENT(UIRotate)
