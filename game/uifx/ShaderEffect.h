// What drives the shader of the graphic beside it. Its values hold for that graphic alone, whoever else shares the material.
#pragma once
#include "engine/ui/graphic.h"

class ShaderEffect : public Component {
public:
    void Awake() override { ApplyDefaults(); }
    void OnEnable() override { ApplyDefaults(); }
    virtual void ApplyDefaults() = 0;                     // whatever code has set until then is gone
protected:
    void Write(ValueName name, float value) { if (ShaderValues* v = Values()) v->SetFloat(name, value); }
    void Write(ValueName name, Color value) { if (ShaderValues* v = Values()) v->SetColor(name, value); }
    bool useInstancedMaterial = true;                     // off: it writes into the shared material, for all that show it
private:
    ShaderValues* Values() {
        if (!_graphic) _graphic = GetComponent<Graphic>();
        if (!_graphic) return nullptr;
        return useInstancedMaterial ? &_graphic->block : _graphic->material ? &_graphic->material->values : nullptr;
    }
    Ref<Graphic> _graphic;
};
