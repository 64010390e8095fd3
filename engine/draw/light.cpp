#include "engine/draw/light.h"
#include "engine/draw/pass.h"

COMPONENT(Light)
void Light::Describe(Fields& f) { FIELDS(lightType, intensity, color, innerRadius, outerRadius); }

namespace {
constexpr int Coarse = 4;                                 // light is soft, so a quarter of the resolution is enough

Material* LightMaterial() {
    static Material* m = [] {
        auto* glow = Material::Create(Shader::FromText("Light", R"(
            vec4 Surface() {                              // across: position in the light; uv.x: distance at which it starts to fade
                float away = length(across * 2.0 - 1.0);
                return vec4(tint.rgb, 1.0 - smoothstep(uv.x, 1.0, away));
            })"));
        glow->blend = BlendMode::Additive;
        return glow;
    }();
    return m;
}

DrawList lights;
Color ambient;
Target lit;
Pass multiply;
const char* const Multiply = "uniform sampler2D light;\nvoid main() { result = texture(light, uv) * 0.5; }";
}

Light::Light() {
    LightMaterial()->OnValidate();
    if (CompilesAside()) multiply.Begin("light", "", Multiply);
}

bool ListLights() {
    lights.Clear();                                       // those of a picture that was kept weren't painted
    ambient = {1, 1, 1, 1};
    bool global = false, points = false;
    for (Component* c : ComponentTypeOf<Light>().live) {
        if (!c || !c->Alive()) continue;
        auto& light = *static_cast<Light*>(c);
        if (light.lightType == LightType::Global) {
            ambient = (global ? ambient : Color{0, 0, 0, 0}) + light.color * light.intensity;
            global = true;
            continue;
        }
        points = true;
        DrawCall call;
        call.material = LightMaterial();
        DrawVertex* v = lights.AddQuads(call, 1);
        float r = light.outerRadius, inner = Clamp(light.innerRadius / std::max(r, 1e-4f), 0.f, 0.999f);
        Vec3 lowest = c->gameObject->Position() - Vec3{r, r, 0};
        for (Vec2 corner : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
            *v++ = {lowest + Vec3{corner * (2 * r)}, {inner, 0}, corner, light.color * light.intensity};
    }
    for (float* part : {&ambient.r, &ambient.g, &ambient.b}) *part = std::max(0.f, *part);
    return Camera::Main() && (points || !(ambient == Color{1, 1, 1, 1}));
}

void AddLightsLook(Hash& look) {
    look.Add(ambient);
    lights.AddLook(look);
}

void PaintLights(const Target& picture) {
    lit.Size(std::max(1, picture.width / Coarse), std::max(1, picture.height / Coarse), Brightness::Any);
    lit.Begin();
    glClearColor(ambient.r, ambient.g, ambient.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    lights.Draw(Camera::Main()->PictureView());
}

void ShineLights() {
    if (!multiply.Use("light", "", Multiply)) return;
    multiply.Bind("light", 0, lit.texture);
    glEnable(GL_BLEND);
    glBlendFunc(GL_DST_COLOR, GL_SRC_COLOR);              // twice the product, so that lights can also brighten the picture
    Pass::Draw();
}
