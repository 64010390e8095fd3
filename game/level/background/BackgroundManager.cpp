#include "game/level/background/BackgroundManager.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/ui/canvas.h"
#include "game/core/Logger.h"
#include "game/core/Tween.h"
#include "game/core/ViewEdges.h"
#include "game/level/LevelConfigSO.h"
#include "game/level/ScrollService.h"
#include "game/level/background/BackgroundLooper.h"
#include "game/level/background/ParallaxBackground.h"
#include "game/level/background/TiledBackgroundLayer.h"

namespace {
constexpr float Visible = 0.01f, ShortestFade = 0.01f;    // opacity, seconds
}

void BackgroundManager::Awake() {
    if (Instance && Instance != this) return Destroy(gameObject);
    Instance = this;
}

void BackgroundManager::Initialize(BackgroundManagerConfigSO* newConfig, GameObject* backgroundRoot, CanvasGroup* dimOverlay) {
    if (_initialized) return Logger::LogWarning("[BackgroundManager] Already initialized.", Tags::System);
    config = newConfig;
    if (backgroundRoot) root = backgroundRoot;
    if (dimOverlay) dimCanvasGroup = dimOverlay;
    if (!root) root = gameObject;
    _initialized = true;
}

const BackgroundManagerConfigSO& BackgroundManager::Config() const {
    static const auto& usual = *[] {
        auto* c = Assets::Create<BackgroundManagerConfigSO>("usual backdrop");
        c->enableManualCulling = false;
        return c;
    }();
    return config ? *config : usual;
}

// ---- the backdrop ----

void BackgroundManager::Apply(const LevelConfigSO* level) { Apply(level ? level->backgroundPrefab.get() : nullptr); }

void BackgroundManager::Apply(const Template* background, BackgroundConfigSO* look) {
    Clear();
    if (!background) return;
    _currentInstance = Instantiate(background, root.get());
    if (!Config().instanceName.empty()) _currentInstance->name = Config().instanceName;
    Wire();
    HideDimImmediate();
    OnBackgroundApplied(_currentInstance.get());
    if (look) ApplyConfig(look);
}

void BackgroundManager::ApplyConfig(BackgroundConfigSO* look) {
    _currentConfig = look;
    if (!look) return;
    if (auto* camera = Camera::Main()) camera->backgroundColor = look->backgroundColor;
    if (_currentParallax) _currentParallax->ApplyConfig(look);
}

void BackgroundManager::Wire() {
    _currentParallax = _currentInstance->GetComponentInChildren<ParallaxBackground>();
    const Camera* camera = RunCamera();
    if (!camera) return;

    _currentYFollow = _currentInstance->GetOrAddComponent<BackgroundYFollow>();
    _currentYFollow->SetTarget(camera->gameObject, false);
    if (config) _currentYFollow->ApplyConfig(config->yFollowConfig);

    if (Config().useCentralizedUpdate) {
        std::vector<TiledBackgroundLayer*> tiled;
        _currentInstance->GetComponentsInChildren(tiled, true);
        for (auto* layer : tiled) RegisterTiledLayer(layer);
        std::vector<BackgroundLooper*> loopers;
        _currentInstance->GetComponentsInChildren(loopers, true);
        for (auto* looper : loopers) {
            if (looper->backgrounds.size() < 2 || looper->GetElementWidth() <= 0) continue;
            RegisterLoopingLayer(looper->backgrounds, looper->speedMultiplier, looper->GetElementWidth());
            looper->SetEnabled(false);
        }
    }

    std::vector<ParallaxLayer*> layers;
    _currentInstance->GetComponentsInChildren(layers, true);
    for (auto* layer : layers) if (!layer->cameraTarget) layer->SetCameraTarget(camera->gameObject, true);
}

void BackgroundManager::Clear() {
    _tiledLayers.clear();
    _loopingLayers.clear();
    if (_currentInstance) {
        OnBackgroundCleared(_currentInstance.get());
        Destroy(_currentInstance.get());
        _currentInstance = nullptr;
        _currentParallax = nullptr;
        _currentConfig = nullptr;
        _currentYFollow = nullptr;
    }
    HideDimImmediate();
}

ParallaxBackground* BackgroundManager::CurrentParallax() const { return _currentParallax.get(); }
BackgroundConfigSO* BackgroundManager::CurrentConfig() const { return _currentConfig.get(); }

// ---- what scrolls ----

void BackgroundManager::RegisterTiledLayer(TiledBackgroundLayer* layer) {
    if (layer && std::ranges::find(_tiledLayers, layer) == _tiledLayers.end()) _tiledLayers.push_back(layer);
}
void BackgroundManager::UnregisterTiledLayer(TiledBackgroundLayer* layer) { std::erase(_tiledLayers, layer); }

void BackgroundManager::RegisterLoopingLayer(const Strip& elements, float speedMultiplier, float elementWidth) {
    if (elements.size() < 2) return;
    LoopingLayerData layer{elements, {}, speedMultiplier, elementWidth};
    for (auto& element : elements) layer.renderers.push_back(element ? element->GetComponent<SpriteRenderer>() : nullptr);
    _loopingLayers.push_back(std::move(layer));
}
void BackgroundManager::UnregisterLoopingLayer(const Strip& elements) {
    std::erase_if(_loopingLayers, [&](auto& layer) { return layer.elements == elements; });
}

void BackgroundManager::Update() {
    if (!Config().useCentralizedUpdate) return;
    if (WorldMoves()) {
        float distance = WorldStep();
        for (auto& layer : _tiledLayers) if (layer) layer->UpdateScroll(distance);
        for (auto& layer : _loopingLayers) Scroll(layer, distance);
    }
    if (Config().enableManualCulling) for (auto& layer : _loopingLayers) Cull(layer);   // the camera may draw back while the world stands still
}

// Half the width that the camera sees at this depth, and some more: a farther strip stays in view longer.
float BackgroundManager::HalfView(const Camera& camera, float z) const {
    float height = camera.ViewHeight(std::abs(z - camera.gameObject->Position().z));
    return height * camera.Aspect() / 2 * std::max(1.f, Config().cameraCullingWidthMultiplier);
}

void BackgroundManager::Scroll(LoopingLayerData& layer, float distance) const {
    MoveStrip(layer.elements, layer.speedMultiplier * distance);
    const Camera* camera = Camera::Main();
    if (!camera || !layer.elements[0]) return;
    float left = camera->gameObject->Position().x - HalfView(*camera, layer.elements[0]->Position().z);
    WrapStrip(layer.elements, layer.elementWidth, left - Config().loopResetOffset - layer.elementWidth);
}

void BackgroundManager::Cull(const LoopingLayerData& layer) const {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const float x = camera->gameObject->Position().x;
    for (auto& picture : layer.renderers) {
        if (!picture) continue;
        const Bounds area = picture->WorldBounds();
        const float reach = HalfView(*camera, area.min.z) + Config().cullingMargin;
        picture->SetEnabled(area.min.x < x + reach && area.max.x > x - reach);
    }
}

// ---- dimming ----

float BackgroundManager::CurrentDimAlpha() const { return dimCanvasGroup ? dimCanvasGroup->alpha : 0; }
bool BackgroundManager::IsDimmed() const { return CurrentDimAlpha() > Visible; }

void BackgroundManager::ShowDim(float alpha, float duration) {
    if (alpha < 0) alpha = Config().defaultDimAlpha;
    StartDimFade(std::min(alpha, 1.f), duration);
}
void BackgroundManager::HideDim(float duration) { StartDimFade(0, duration); }
void BackgroundManager::ToggleDim(float duration) { IsDimmed() ? HideDim(duration) : ShowDim(-1, duration); }
void BackgroundManager::ShowDimImmediate(float alpha) { ShowDim(alpha, 0); }
void BackgroundManager::HideDimImmediate() { HideDim(0); }

void BackgroundManager::StartDimFade(float alpha, float duration) {
    if (!dimCanvasGroup) return;
    StopRoutine(_dimRoutine);
    if (duration < 0) duration = Config().defaultFadeDuration;
    if (duration > ShortestFade) {
        _dimRoutine = StartRoutine(FadeDim(alpha, duration));
        return;
    }
    bool before = IsDimmed();
    SetDim(alpha);
    if (IsDimmed() != before) OnDimStateChanged(IsDimmed());
}

void BackgroundManager::SetDim(float alpha) {
    dimCanvasGroup->alpha = alpha;
    dimCanvasGroup->gameObject->SetActive(alpha > Visible);
}

Routine BackgroundManager::FadeDim(float target, float duration) {
    bool before = IsDimmed();
    if (target > Visible) dimCanvasGroup->gameObject->SetActive(true);
    float start = CurrentDimAlpha();
    auto step = [&](float t) { dimCanvasGroup->alpha = Lerp(start, target, Clamp01(t)); };
    co_await TweenSteps(duration, step, false);
    SetDim(target);
    if (IsDimmed() != before) OnDimStateChanged(IsDimmed());
}

COMPONENT(BackgroundManager)
void BackgroundManager::Describe(Fields& f) { FIELDS(config, root, dimCanvasGroup); SHOW(_currentInstance); }

void BackgroundManagerConfigSO::Describe(Fields& f) {
    FIELDS(defaultDimAlpha, defaultFadeDuration, instanceName, yFollowConfig, loopResetOffset, useCentralizedUpdate, maxVisibleCopiesPerLayer,
           enableManualCulling, cullingMargin, cameraCullingWidthMultiplier);
}
ASSET(BackgroundManagerConfigSO)
