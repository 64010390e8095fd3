#include "game/level/background/ParallaxBackground.h"
#include "engine/base/format.h"
#include "engine/draw/sprite.h"
#include "game/core/ViewEdges.h"

void ParallaxBackground::Start() {
    if (auto* camera = cameraTarget ? nullptr : RunCamera()) cameraTarget = camera->gameObject;
    if (layers.empty()) {
        std::vector<ParallaxLayer*> found;
        gameObject->GetComponentsInChildren(found, true);
        layers.assign(found.begin(), found.end());
    }
    if (applyConfigOnStart) ApplyConfig(config.get());
    else if (auto* camera = Camera::Main(); camera && config) camera->backgroundColor = config->backgroundColor;
}

void ParallaxBackground::ApplyConfig(BackgroundConfigSO* newConfig) {
    if (!newConfig) return;
    config = newConfig;
    if (auto* camera = Camera::Main()) camera->backgroundColor = config->backgroundColor;
    for (size_t i = 0; i < std::min(layers.size(), config->layers.size()); i++) {
        if (!layers[i]) continue;
        layers[i]->ApplyConfig(config->layers[i]);
        if (cameraTarget) layers[i]->SetCameraTarget(cameraTarget.get(), false);
    }
}

ParallaxLayer* ParallaxBackground::CreateLayer(Sprite* sprite, const ParallaxLayerConfig* layerConfig) {
    if (!sprite) return nullptr;
    const ParallaxLayerConfig look = layerConfig ? *layerConfig : ParallaxLayerConfig{.name = "ParallaxLayer"};
    auto* object = new GameObject(look.name, gameObject);
    object->SetLocalPosition({0, 0, look.zPosition});
    auto* layer = object->AddComponent<ParallaxLayer>();
    for (int i = 0; i < look.copies; i++) {
        auto* copy = new GameObject(Format("Sprite_{0}", i), object);
        copy->SetLocalPosition({float(i) * sprite->LocalBounds().width, 0});
        auto* picture = copy->AddComponent<SpriteRenderer>();
        picture->sprite = sprite;
        picture->sortingLayer = look.sortingLayer;
        picture->order = look.sortingOrder;
        layer->loopElements.push_back(copy);
    }
    if (layerConfig) layer->ApplyConfig(look);
    if (cameraTarget) layer->SetCameraTarget(cameraTarget.get(), true);
    layers.push_back(layer);
    return layer;
}

ParallaxLayer* ParallaxBackground::GetLayer(int index) const { return index >= 0 && index < LayerCount() ? layers[size_t(index)].get() : nullptr; }
void ParallaxBackground::SnapAllToCamera() { for (auto& layer : layers) if (layer) layer->SnapToCamera(); }
void ParallaxBackground::ReinitializeAll() { for (auto& layer : layers) if (layer) layer->Initialize(); }

void ParallaxBackground::Describe(Fields& f) { FIELDS(config, layers, cameraTarget, applyConfigOnStart); }
COMPONENT(ParallaxBackground)

float BackgroundConfigSO::GetEffectiveParallaxX(int i) const {
    return i >= 0 && i < int(layers.size()) ? layers[size_t(i)].parallaxX * globalSpeedScale : 0;
}

ParallaxLayerConfig BackgroundConfigSO::CreateDefaultLayer(int index) {
    return {.name = Format("Layer_{0}", index), .parallaxX = 0.3f + 0.15f * float(index), .zPosition = 10 - float(index), .sortingOrder = index};
}

void BackgroundConfigSO::Describe(Fields& f) { FIELDS(displayName, backgroundColor, layers, globalSpeedScale, autoConfigureFromPrefab); }
ASSET(BackgroundConfigSO)
