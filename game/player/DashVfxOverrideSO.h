// What a character changes in the effects of its dash.
#pragma once
#include "engine/draw/material.h"

class DashVfxOverrideSO final : public Asset {
public:
    Ref<Material> dashSpineMaterial;
    bool HasMaterialOverride() const { return bool(dashSpineMaterial); }
    void Describe(Fields& f);
};
