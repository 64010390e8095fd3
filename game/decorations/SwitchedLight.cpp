#include "game/decorations/SwitchedLight.h"
#include "engine/base/time.h"
#include "engine/draw/light.h"

COMPONENT(SwitchedLight)
void SwitchedLight::Describe(Fields& f) { FIELDS(brightness, delay, flicker); }

void SwitchedLight::OnEnable() {
    _time = -delay;
    Update();
}

void SwitchedLight::Update() {
    _time += Time::deltaTime;
    if (auto light = GetComponent<Light>()) light->intensity = brightness * flicker.Evaluate(std::max(_time, 0.f));
}
