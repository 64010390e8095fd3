#include "engine/physics/contacts.h"

void Body::OnEnlist() {
    _jumped = true;
    _shown[0] = _shown[1] = _step[0] = _step[1] = 0;
    _ground = nullptr;
    _local = gameObject->LocalPosition();
    Contacts::Join(*this);
}
void Body::OnDelist() { Contacts::Leave(*this); }

void Body::Describe(Fields& f) {
    FIELDS(type, simulated, velocity, angularVelocity, gravityScale, drag, angularDrag, mass, freezeRotation, continuous, interpolate);
    f["mass"].Range(0.0001f, 1e6f);
}
COMPONENT(Body)

bool Body::MovedByOthers() const { return !(gameObject->LocalPosition() == _local); }

Vec2 Body::Position() const {
    const Affine& world = gameObject->World();
    bool shown = !MovedByOthers();
    return {float(world.at[0] - (shown ? _shown[0] : 0)), float(world.at[1] - (shown ? _shown[1] : 0))};
}
float Body::Rotation() const { return gameObject->Rotation().AngleZ(); }

void Body::MovePosition(Vec2 target) { _target = target; _moveAsked = true; }

void Body::SetPosition(Vec2 place) {
    _moveAsked = false;
    _jumped = true;
    _shown[0] = _shown[1] = _step[0] = _step[1] = 0;
    _ground = nullptr;
    gameObject->SetPosition({place.x, place.y, gameObject->Position().z});
    _local = gameObject->LocalPosition();
}

void Body::AddImpulse(Vec2 impulse) { if (type == BodyType::Dynamic) velocity += impulse / mass; }
void Body::AddAngularImpulse(float impulse) { if (type == BodyType::Dynamic) angularVelocity += impulse / mass * RadToDeg; }

void Body::Show(double x, double y) {
    if (MovedByOthers()) {                                // moved by other code since: the drawn position is the real one
        _shown[0] = _shown[1] = _step[0] = _step[1] = 0;
        _ground = nullptr;
        _local = gameObject->LocalPosition();
        return;
    }
    Contacts::Shift(*this, x - _shown[0], y - _shown[1]);
    _shown[0] = x;
    _shown[1] = y;
}
