#include "game/worldfx/PostProcessingController.h"
#include "engine/draw/camera.h"
#include "engine/platform/device.h"
#include "game/core/DeviceQuality.h"

static constexpr float WeakestEffect = 0.001f;

void PostProcessingController::Awake() {
    if (Instance && Instance != this) return Destroy(gameObject);
    Instance = this;
    if (!mainCamera) mainCamera = Camera::Main();
    if (mainCamera) _mainCameraMask = mainCamera->cullingMask;
}

void PostProcessingController::Start() {
    if (!mobileOptimizations || !Device::isPhone) return;
    auto& bloom = PostEffects::Current().bloom;
    bloom.highQualityFiltering = GetPlatformRecommendations().UseHighQualityFiltering;
    bloom.skipIterations = GetPlatformRecommendations().RecommendedSkipIterations;
}

PostProcessingRecommendation PostProcessingController::GetPlatformRecommendations() {
    return Device::isPhone ? PostProcessingRecommendation{1.5f, false, 2} : PostProcessingRecommendation{3, true, 1};
}

static void Override(PostEffects& effects, const PostProcessingOverridesSO& o, bool keepsBloomQuality) {
    effects.bloom.on = o.overrideBloom && o.bloomIntensity > WeakestEffect;
    if (o.overrideBloom) {
        effects.bloom.intensity = o.bloomIntensity;
        effects.bloom.threshold = o.bloomThreshold;
        effects.bloom.scatter = o.bloomScatter;
        effects.bloom.tint = o.bloomTint;
        effects.bloom.clamp = o.bloomClamp;
        if (!keepsBloomQuality) {
            effects.bloom.highQualityFiltering = o.bloomHighQualityFiltering;
            effects.bloom.skipIterations = o.bloomSkipIterations;
        }
    }
    effects.colorLookup.on = o.overrideColorLookup && o.colorLookupTexture && o.colorLookupContribution > WeakestEffect;
    if (o.overrideColorLookup) {
        effects.colorLookup.texture = o.colorLookupTexture;
        effects.colorLookup.contribution = o.colorLookupContribution;
    }
    effects.colorAdjustments.on = o.overrideColorAdjustments;
    if (o.overrideColorAdjustments) {
        effects.colorAdjustments.postExposure = o.postExposure;
        effects.colorAdjustments.contrast = o.contrast;
        effects.colorAdjustments.colorFilter = o.colorFilter;
        effects.colorAdjustments.hueShift = o.hueShift;
        effects.colorAdjustments.saturation = o.saturation;
    }
}

void PostProcessingController::ApplyOverrides(PostProcessingOverridesSO* overrides) {
    if (!overrides) overrides = defaultOverrides.get();
    if (!overrides) return;
    _currentOverrides = overrides;
    ExcludeLayers(overrides->excludedLayers);
    Override(PostEffects::Current(), *overrides, mobileOptimizations && Device::isPhone);
}

void PostProcessingController::ResetToDefault() {
    PostEffects& effects = PostEffects::Current();
    effects.bloom.on = effects.colorLookup.on = effects.colorAdjustments.on = false;
    ExcludeLayers(LayerMask(0u));
    _currentOverrides = nullptr;
}

void PostProcessingController::ExcludeLayers(LayerMask layers) {
    if (!mainCamera) return;
    mainCamera->cullingMask = LayerMask(_mainCameraMask.bits & ~layers.bits);
    if (!_overlayCamera && layers.bits) {
        auto* object = new GameObject("OverlayCamera_NoPostProcess", mainCamera->gameObject);
        object->SetLocalPosition({});
        object->SetLocalRotation({});
        _overlayCamera = object->AddComponent<Camera>();
        CopyRecord(_overlayCamera.get(), mainCamera.get(), TypeInfoOf<Camera>());
        _overlayCamera->clear = _overlayCamera->postEffects = false;
        _overlayCamera->depth = mainCamera->depth + 1;
    }
    if (!_overlayCamera) return;
    _overlayCamera->cullingMask = layers;
    _overlayCamera->gameObject->SetActive(layers.bits);
}

// The world may be mirrored at any time.
void PostProcessingController::LateUpdate() { if (_overlayCamera) _overlayCamera->mirrored = mainCamera->mirrored; }

void PostProcessingController::OnDestroy() {
    if (!_overlayCamera) return;                          // the main camera is as it was
    mainCamera->cullingMask = _mainCameraMask;
    Destroy(_overlayCamera->gameObject);
}

COMPONENT(PostProcessingController)
void PostProcessingController::Describe(Fields& f) { FIELDS(defaultOverrides, mainCamera, mobileOptimizations); }

ASSET(PostProcessingOverridesSO)
void PostProcessingOverridesSO::OnValidate() {            // long before a level needs them
    PostEffects effects{.sparing = DeviceQuality::Tier() == DeviceQuality::LOW};
    Override(effects, *this, false);
    effects.CompileSoon();
}
void PostProcessingOverridesSO::Describe(Fields& f) {
    FIELDS(excludedLayers, overrideBloom, bloomIntensity, bloomThreshold, bloomScatter, bloomTint, bloomClamp, bloomHighQualityFiltering,
           bloomSkipIterations, overrideColorLookup, colorLookupTexture, colorLookupContribution, overrideColorAdjustments, postExposure, contrast,
           colorFilter, hueShift, saturation);
}
