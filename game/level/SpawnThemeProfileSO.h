// How a level restyles the items on its road: by template, or all of a category. The parts of an item that may change carry a
// VisualThemeTarget. Nothing has to be undone: a pool hands out its items as they were made.
#pragma once
#include "engine/draw/renderer.h"

class Sprite;
class SpawnCategorySO;
class SpawnPointSO;

ENUM(VisualThemeColorMode, None, Override, Multiply)

class VisualThemeSkinSO : public Asset {
public:
    Ref<Sprite> spriteOverride;
    Ref<Material> materialOverride;
    VisualThemeColorMode colorMode = VisualThemeColorMode::None;
    Color color;
    Ref<Texture> textureOverride;
    std::string textureProperty, legacyTextureProperty;   // the shader values that receive it; empty: the usual ones

    std::string_view TextureProperty() const { return textureProperty.empty() ? "_BaseMap" : std::string_view(textureProperty); }
    std::string_view LegacyTextureProperty() const { return legacyTextureProperty.empty() ? "_MainTex" : std::string_view(legacyTextureProperty); }
    Color ResolveColor(Color current) const;
    void Describe(Fields& f);
};

struct VisualThemeOverride {
    Ref<Template> prefab;
    Ref<SpawnCategorySO> category;                        // only without a prefab: whatever of it has no entry of its own
    Ref<Sprite> spriteOverride;
    Ref<VisualThemeSkinSO> skin;                          // only without a sprite

    bool HasAnyOverride() const { return spriteOverride || skin; }
    bool IsSpecific() const { return bool(prefab); }
    bool IsCategoryFallback() const { return !prefab && category; }
    bool IsValid() const { return HasAnyOverride() && (prefab || category); }
    void Describe(Fields& f);
};

class SpawnThemeProfileSO : public Asset {
public:
    std::vector<VisualThemeOverride> overrides;
    const VisualThemeOverride* TryGetOverride(const Template* prefab, const SpawnPointSO* config) const;   // or nullptr
    void Describe(Fields& f);
};

class VisualThemeTarget final : public Component {
public:
    Ref<::Renderer> targetRenderer;                       // none: the one on its own object
    ::Renderer* Renderer();
    void Describe(Fields& f);
};

namespace VisualThemeApplier {
void Apply(GameObject& instance, const VisualThemeOverride& entry);
void Apply(GameObject& instance, const VisualThemeSkinSO& skin);
}
