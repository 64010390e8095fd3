// Creates the backdrop of a level when it starts, and scrolls its tiled layers and strips with the world.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/level/background/BackgroundYFollow.h"
#include "game/level/background/Strip.h"

class BackgroundConfigSO;
class Camera;
class CanvasGroup;
class LevelConfigSO;
class ParallaxBackground;
class SpriteRenderer;
class TiledBackgroundLayer;

class BackgroundManagerConfigSO final : public Asset {
public:
    float defaultDimAlpha = 0.4f, defaultFadeDuration = 0.3f;
    std::string instanceName = "LevelBackgroundInstance"; // if empty, it is the template's name
    BackgroundYFollowConfig yFollowConfig;
    float loopResetOffset = 2;                            // how far behind the view an element of a strip is moved to its other end
    bool useCentralizedUpdate = true;                     // off: tiled layers and strips don't move
    int maxVisibleCopiesPerLayer = 3;                     // has no effect
    bool enableManualCulling = true;                      // switches off a strip's elements while they are out of view
    float cullingMargin = 1;
    float cameraCullingWidthMultiplier = 1.2f;            // a factor for the camera's width. Elements outside of it are switched off
    void Describe(Fields& f);
};

class BackgroundManager final : public Component {
public:
    static inline Ref<BackgroundManager> Instance;

    // To be called once. Without a root the backdrops are children of this object; without an overlay dimming has no effect.
    void Initialize(BackgroundManagerConfigSO* config = nullptr, GameObject* backgroundRoot = nullptr, CanvasGroup* dimOverlay = nullptr);
    const BackgroundManagerConfigSO& Config() const;      // without a configuration, these are the defaults

    // ---- the backdrop ----
    void Apply(const LevelConfigSO* level);
    void Apply(const Template* background, BackgroundConfigSO* look = nullptr);
    void ApplyConfig(BackgroundConfigSO* look);
    void Clear();
    GameObject* CurrentInstance() const { return _currentInstance.get(); }
    ParallaxBackground* CurrentParallax() const;
    BackgroundConfigSO* CurrentConfig() const;
    BackgroundYFollow* CurrentYFollow() const { return _currentYFollow.get(); }
    bool HasBackground() const { return bool(_currentInstance); }
    Event<GameObject*> OnBackgroundApplied, OnBackgroundCleared;

    // ---- what scrolls ----
    void RegisterTiledLayer(TiledBackgroundLayer* layer);
    void UnregisterTiledLayer(TiledBackgroundLayer* layer);
    void RegisterLoopingLayer(const Strip& elements, float speedMultiplier, float elementWidth);
    void UnregisterLoopingLayer(const Strip& elements);

    // ---- dimming; a negative alpha or duration selects the default ----
    void ShowDim(float alpha = -1, float duration = -1);
    void ShowDimImmediate(float alpha = -1);
    void HideDim(float duration = -1);
    void HideDimImmediate();
    void ToggleDim(float duration = -1);
    float CurrentDimAlpha() const;
    bool IsDimmed() const;
    Event<bool> OnDimStateChanged;

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    struct LoopingLayerData { Strip elements; std::vector<Ref<SpriteRenderer>> renderers; float speedMultiplier, elementWidth; };
    void Wire();
    void Scroll(LoopingLayerData& layer, float distance) const;
    void Cull(const LoopingLayerData& layer) const;
    float HalfView(const Camera& camera, float z) const;
    void SetDim(float alpha);
    void StartDimFade(float alpha, float duration);
    Routine FadeDim(float target, float duration);

    Ref<BackgroundManagerConfigSO> config;
    Ref<GameObject> root;
    Ref<CanvasGroup> dimCanvasGroup;
    RoutineHandle _dimRoutine;

    Ref<GameObject> _currentInstance;
    Ref<ParallaxBackground> _currentParallax;
    Ref<BackgroundConfigSO> _currentConfig;
    Ref<BackgroundYFollow> _currentYFollow;
    bool _initialized = false;
    std::vector<LoopingLayerData> _loopingLayers;
    std::vector<Ref<TiledBackgroundLayer>> _tiledLayers;
};
