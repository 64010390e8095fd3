// How a level changes the look of its items: by template, or for a whole category. Parts of an item that may change have a
// VisualThemeTarget. Nothing has to be undone, as the pool resets its items.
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
    std::string textureProperty, legacyTextureProperty;   // the shader values that receive the texture. If empty, they are the defaults

    std::string_view TextureProperty() const { return textureProperty.empty() ? "_BaseMap" : std::string_view(textureProperty); }
    std::string_view LegacyTextureProperty() const { return legacyTextureProperty.empty() ? "_MainTex" : std::string_view(legacyTextureProperty); }
    Color ResolveColor(Color current) const;
    void Describe(Fields& f);
};

struct VisualThemeOverride {
    Ref<Template> prefab;
    Ref<SpawnCategorySO> category;                        // only used without a prefab: for all items of the category without an entry of their own
    Ref<Sprite> spriteOverride;
    Ref<VisualThemeSkinSO> skin;                          // used without spriteOverride

    bool HasAnyOverride() const { return spriteOverride || skin; }
    bool IsSpecific() const { return bool(prefab); }
    bool IsCategoryFallback() const { return !prefab && category; }
    bool IsValid() const { return HasAnyOverride() && (prefab || category); }
    void Describe(Fields& f);
};

class SpawnThemeProfileSO : public Asset {
public:
    std::vector<VisualThemeOverride> overrides;
    const VisualThemeOverride* TryGetOverride(const Template* prefab, const SpawnPointSO* config) const;   // may be nullptr
    void Describe(Fields& f);
};

class VisualThemeTarget final : public Component {
public:
    Ref<::Renderer> targetRenderer;                       // without one, it is the renderer on the same object
    ::Renderer* Renderer();
    void Describe(Fields& f);
};

namespace VisualThemeApplier {
void Apply(GameObject& instance, const VisualThemeOverride& entry);
void Apply(GameObject& instance, const VisualThemeSkinSO& skin);
}
