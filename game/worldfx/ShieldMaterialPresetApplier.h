// Gives a shield one of six looks. What each value means stands in the shader "Shield/Bubble".
#pragma once
#include "engine/base/describe.h"
#include "engine/scene/component.h"

class Renderer;

ENUM(ShieldPreset, Balanced, Aggressive, SubtleMobile, ChargeIdle, ChargeMax, SingleRingPulse)

class ShieldMaterialPresetApplier final : public Component {
public:
    Ref<Renderer> targetRenderer;                         // none: the one beside it
    ShieldPreset preset = ShieldPreset::Balanced;

    void Apply();
    void OnEnable() override { Apply(); }
    void Describe(Fields& f);
};
