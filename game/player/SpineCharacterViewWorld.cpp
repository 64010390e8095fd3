#include "game/player/SpineCharacterViewWorld.h"

static constexpr const char* SortingLayerForPlayer = "Player";

COMPONENT(SpineCharacterViewWorld)

SkeletonPlayer* SpineCharacterViewWorld::AcquireSkeleton(const CharacterVisualsSO* visuals) {
    if (!visuals || !visuals->skeletonData) return nullptr;
    _renderer = FindOrAddSkeleton<SkeletonRenderer>("Spine");
    _renderer->data = visuals->skeletonData;
    _renderer->Rebuild();
    _renderer->gameObject->SetLocalPosition({});
    _renderer->gameObject->SetLocalScale({1, 1, 1});

    std::vector<Renderer*> renderers;
    gameObject->GetComponentsInChildren(renderers, true);
    for (Renderer* r : renderers) r->sortingLayer = SortingLayerForPlayer;

    auto nameOr = [](const std::string& name, ValueName usual) { return name.empty() ? usual : ValueName(std::string_view(name)); };
    _tintName = nameOr(Config().worldTintProperty, "_Color");
    _blackName = nameOr(Config().worldBlackProperty, "_Black");
    if (const Material* m = _renderer->material.get()) {
        if (m->HasProperty(_tintName)) _tint = m->GetColor(_tintName);
        if (m->HasProperty(_blackName)) _black = m->GetColor(_blackName);
    }
    return _renderer.get();
}

void SpineCharacterViewWorld::Update() {
    SpineCharacterViewBase::Update();
    if (_renderer) _inWorld.Step(*_renderer, gameObject->Position());
}

void SpineCharacterViewWorld::BeginFlash(const FlashEffectConfigSO&) {
    if (Config().flashUseBlackOverlay) _renderer->block.SetColor(_blackName, Config().flashColor.WithAlpha(1));
}
void SpineCharacterViewWorld::ShowFlash(float strength) { ShowAlpha(Lerp(1.f, Clamp01(Config().flashMinAlpha), strength)); }
void SpineCharacterViewWorld::ShowAlpha(float alpha) { _renderer->block.SetColor(_tintName, _tint.WithAlpha(_tint.a * alpha)); }
void SpineCharacterViewWorld::RestoreColors() {
    _renderer->block.SetColor(_tintName, _tint);
    _renderer->block.SetColor(_blackName, _black);
}
