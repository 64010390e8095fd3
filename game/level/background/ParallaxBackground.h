// The root of a backdrop that is made of parallax layers.
#pragma once
#include "engine/scene/assets.h"
#include "game/level/background/ParallaxLayer.h"

class Sprite;

class BackgroundConfigSO final : public Asset {
public:
    std::string displayName = "Background";
    Color backgroundColor{0.05f, 0.05f, 0.1f, 1};
    std::vector<ParallaxLayerConfig> layers;
    float globalSpeedScale = 1;                           // a factor for what GetEffectiveParallaxX returns; the layers don't use it
    bool autoConfigureFromPrefab = true;                  // has no effect

    float GetEffectiveParallaxX(int layerIndex) const;    // 0 for a layer that isn't there
    static ParallaxLayerConfig CreateDefaultLayer(int index);
    void Describe(Fields& f);
};

class ParallaxBackground final : public Component {
public:
    Ref<BackgroundConfigSO> config;
    std::vector<Ref<ParallaxLayer>> layers;               // without any, all layers below this object are used
    Ref<GameObject> cameraTarget;                         // none: the run's camera
    bool applyConfigOnStart = true;

    void ApplyConfig(BackgroundConfigSO* newConfig);
    ParallaxLayer* CreateLayer(Sprite* sprite, const ParallaxLayerConfig* layerConfig = nullptr);
    ParallaxLayer* GetLayer(int index) const;             // may be nullptr
    int LayerCount() const { return int(layers.size()); }
    void SnapAllToCamera();
    void ReinitializeAll();

    void Start() override;
    void Describe(Fields& f);
};
