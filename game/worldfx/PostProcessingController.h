// Sets the effects over the finished picture, level by level: glow, colours, and layers that stay free of both.
#pragma once
#include "engine/draw/post.h"
#include "engine/scene/assets.h"

class Camera;

class PostProcessingOverridesSO final : public Asset {
public:
    LayerMask excludedLayers;                             // drawn over the finished picture, without effects

    bool overrideBloom = true;                            // false: no bloom; the same for the other two
    float bloomIntensity = 1, bloomThreshold = 0.9f, bloomScatter = 0.7f, bloomClamp = 65472;
    Color bloomTint;
    bool bloomHighQualityFiltering = true;                // ignored on phones, like the next, with mobileOptimizations
    int bloomSkipIterations = 1;

    bool overrideColorLookup = false;
    Ref<Texture> colorLookupTexture;
    float colorLookupContribution = 1;

    bool overrideColorAdjustments = false;
    float postExposure = 0, contrast = 0, hueShift = 0, saturation = 0;
    Color colorFilter;

    void OnValidate() override;
    void Describe(Fields& f);
};

struct PostProcessingRecommendation {
    float MaxBloomIntensity;
    bool UseHighQualityFiltering;
    int RecommendedSkipIterations;
};

class PostProcessingController final : public Component {
public:
    static inline Ref<PostProcessingController> Instance;

    void ApplyOverrides(PostProcessingOverridesSO* overrides);   // nullptr stands for the default effects
    void ResetToDefault();                                // no effects at all
    PostProcessingOverridesSO* CurrentOverrides() const { return _currentOverrides.get(); }

    void SetBloomEnabled(bool on) { PostEffects::Current().bloom.on = on; }
    void SetBloomIntensity(float value) { PostEffects::Current().bloom.intensity = value; }
    void SetBloomThreshold(float value) { PostEffects::Current().bloom.threshold = value; }
    float GetBloomIntensity() const { return PostEffects::Current().bloom.intensity; }
    static PostProcessingRecommendation GetPlatformRecommendations();

    void Awake() override;
    void Start() override;
    void LateUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f);
private:
    void ExcludeLayers(LayerMask layers);
    Ref<PostProcessingOverridesSO> defaultOverrides, _currentOverrides;
    Ref<Camera> mainCamera, _overlayCamera;               // the overlay one draws the excluded layers
    bool mobileOptimizations = true;
    LayerMask _mainCameraMask;                            // the camera's mask before layers were excluded
};
