#include "game/uifx/MaterialDimController.h"
#include "engine/draw/material.h"
#include "engine/scene/object.h"
#include "game/uifx/Motion.h"

COMPONENT(MaterialDimController)
void MaterialDimController::Describe(Fields& f) { FIELDS(saturationProperty, valueProperty, emissionProperty, lerpSpeed); }

void MaterialDimController::Initialize() {
    Cleanup();
    std::vector<Graphic*> all;
    gameObject->GetComponentsInChildren(all, true);
    for (Graphic* graphic : all) {
        const Material* look = graphic->material.get();
        auto knows = [&](const std::string& property) { return !property.empty() && look && look->HasProperty(property); };
        if (knows(saturationProperty) || knows(valueProperty) || knows(emissionProperty)) _targets.push_back(graphic);
    }
}

void MaterialDimController::Cleanup() {
    _targets.clear();
    _applied = false;
}

void MaterialDimController::SetImmediate(float saturation, float value, float emission) {
    SetTarget(saturation, value, emission);
    _current = _target;
    ApplyValues();
}

void MaterialDimController::Tick() {
    if (_targets.empty() || (_applied && _current == _target)) return;
    _current = Lerp(_current, _target, Following(lerpSpeed));
    ApplyValues();
}

void MaterialDimController::ApplyValues() {
    _applied = true;
    for (auto& graphic : _targets) {
        if (!graphic) continue;
        graphic->block.SetFloat(saturationProperty, _current.x);
        graphic->block.SetFloat(valueProperty, _current.y);
        if (!emissionProperty.empty()) graphic->block.SetFloat(emissionProperty, _current.z);
    }
}
