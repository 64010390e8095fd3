// Base of components that set shader values of the graphic beside them. They apply to that graphic alone, even if it shares its material.
#pragma once
#include "engine/ui/graphic.h"

class ShaderEffect : public Component {
public:
    void Awake() override { ApplyDefaults(); }
    void OnEnable() override { ApplyDefaults(); }
    virtual void ApplyDefaults() = 0;                     // replaces all values that were set before
protected:
    void Write(ValueName name, float value) { if (ShaderValues* v = Values()) v->SetFloat(name, value); }
    void Write(ValueName name, Color value) { if (ShaderValues* v = Values()) v->SetColor(name, value); }
    bool useInstancedMaterial = true;                     // false: it writes into the shared material, for all that use it
private:
    ShaderValues* Values() {
        if (!_graphic) _graphic = GetComponent<Graphic>();
        if (!_graphic) return nullptr;
        return useInstancedMaterial ? &_graphic->block : _graphic->material ? &_graphic->material->values : nullptr;
    }
    Ref<Graphic> _graphic;
};
