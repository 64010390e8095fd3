// Turns its object for ever, in game time.
#include "engine/base/time.h"
#include "engine/scene/object.h"

class AutoRotate final : public Component {
public:
    Vec3 rotationSpeed{0, 0, 90};                         // degrees a second about each of its own axes
    void Update() override { gameObject->SetLocalRotation(gameObject->LocalRotation() * Quat::Euler(rotationSpeed * Time::deltaTime)); }
    void Describe(Fields& f) { FIELDS(rotationSpeed); }
};
COMPONENT(AutoRotate)
