#include "game/level/SpawnThemeProfileSO.h"
#include "engine/draw/sprite.h"
#include "game/level/SpawnPointSO.h"

namespace {
constexpr ValueName BaseColorId = "_BaseColor", ColorId = "_Color";

template <class Do> void ForEachRenderer(GameObject& instance, Do restyle) {
    ForEachInChildren<VisualThemeTarget>(instance, [&](auto& target) { if (Renderer* renderer = target.Renderer()) restyle(*renderer); }, true);
}

Color MaterialColor(const Renderer& renderer) {
    const Material* material = renderer.material.get();
    for (ValueName name : {BaseColorId, ColorId}) if (material && material->HasProperty(name)) return material->GetColor(name);
    return {};
}

void ApplySkin(Renderer& renderer, const VisualThemeSkinSO& skin) {
    auto* picture = dynamic_cast<SpriteRenderer*>(&renderer);
    if (picture && skin.spriteOverride) picture->sprite = skin.spriteOverride;
    if (skin.materialOverride) renderer.material = skin.materialOverride;
    if (auto* texture = skin.textureOverride.get())
        for (ValueName name : {skin.TextureProperty(), skin.LegacyTextureProperty()}) renderer.block.SetTexture(name, texture);
    if (skin.colorMode == VisualThemeColorMode::None) return;
    if (picture) {
        picture->color = skin.ResolveColor(picture->color);
        return;
    }
    Color color = skin.ResolveColor(MaterialColor(renderer));
    for (ValueName name : {BaseColorId, ColorId}) renderer.block.SetColor(name, color);
}
}

void VisualThemeApplier::Apply(GameObject& instance, const VisualThemeOverride& entry) {
    if (!entry.spriteOverride) {
        if (entry.skin) Apply(instance, *entry.skin);
        return;
    }
    ForEachRenderer(instance, [&](Renderer& r) { if (auto* picture = dynamic_cast<SpriteRenderer*>(&r)) picture->sprite = entry.spriteOverride; });
}

void VisualThemeApplier::Apply(GameObject& instance, const VisualThemeSkinSO& skin) {
    ForEachRenderer(instance, [&](Renderer& r) { ApplySkin(r, skin); });
}

Color VisualThemeSkinSO::ResolveColor(Color current) const {
    switch (colorMode) {
        case VisualThemeColorMode::Override: return color;
        case VisualThemeColorMode::Multiply: return current * color;
        default: return current;
    }
}

const VisualThemeOverride* SpawnThemeProfileSO::TryGetOverride(const Template* prefab, const SpawnPointSO* config) const {
    const SpawnCategorySO* category = config ? config->category.get() : nullptr;
    const VisualThemeOverride* fallback = nullptr;
    for (auto& entry : overrides) {
        if (!entry.IsValid()) continue;
        if (prefab && entry.prefab == prefab) return &entry;
        if (!fallback && category && entry.IsCategoryFallback() && entry.category == category) fallback = &entry;
    }
    return fallback;
}

Renderer* VisualThemeTarget::Renderer() {
    if (!targetRenderer) targetRenderer = GetComponent<::Renderer>();
    return targetRenderer.get();
}

COMPONENT(VisualThemeTarget)
ASSET(VisualThemeSkinSO)
ASSET(SpawnThemeProfileSO)
void VisualThemeTarget::Describe(Fields& f) { FIELDS(targetRenderer); }
void VisualThemeSkinSO::Describe(Fields& f) {
    FIELDS(spriteOverride, materialOverride, colorMode, color, textureOverride, textureProperty, legacyTextureProperty);
}
void VisualThemeOverride::Describe(Fields& f) { FIELDS(prefab, category, spriteOverride, skin); }
void SpawnThemeProfileSO::Describe(Fields& f) { FIELDS(overrides); }
