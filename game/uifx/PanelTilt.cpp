#include "game/uifx/PanelTilt.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/scene/object.h"
#include "game/uifx/Motion.h"

COMPONENT(PanelTilt)
void PanelTilt::Describe(Fields& f) { FIELDS(maxAngle, lerpSpeed, autoFollowPointer, yawOnly); }
void PanelTilt::Awake() { _targetRot = gameObject->LocalRotation(); }

Vec2 PanelTilt::GetPointerNormalized() {
    if (Input::HasTouchscreen() && Input::Touches().empty()) return {0.5f, 0.5f};   // no finger: it isn't tilted
    Vec2 at = Input::PointerPosition();
    return {Clamp01(at.x / std::max(Screen::Size().x, 1.f)), Clamp01(at.y / std::max(Screen::Size().y, 1.f))};
}

void PanelTilt::SetTargetNormalized(Vec2 point) {
    float yaw = (Clamp01(point.x) - 0.5f) * maxAngle, pitch = yawOnly ? 0 : -(Clamp01(point.y) - 0.5f) * maxAngle;
    _targetRot = Quat::Euler({pitch, yaw, 0});
}

void PanelTilt::Update() {
    if (autoFollowPointer) SetTargetNormalized(GetPointerNormalized());
    gameObject->SetLocalRotation(Quat::Lerp(gameObject->LocalRotation(), _targetRot, Following(lerpSpeed)));
}
