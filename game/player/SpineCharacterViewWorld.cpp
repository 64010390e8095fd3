#include "game/player/SpineCharacterViewWorld.h"
#include "engine/base/time.h"
#include "game/level/LevelGenerator.h"
#include "game/level/LevelSegment.h"
#include "game/level/ScrollService.h"
#include "game/level/SegmentGroundMesh.h"

namespace {
constexpr const char* SortingLayerForPlayer = "Player";
constexpr float BelowRoad = 0.4f;                         // farther than a step or a short landing takes the feet
}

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

// Who falls into a hole is covered by the earth that scrolls past before it.
void SpineCharacterViewWorld::StandBehindEarth() {
    static const SortingLayer road = "Default", beforeTheRoad = SortingLayerForPlayer;
    Vec3 feet = gameObject->Position();
    LevelSegment* segment = LevelGenerator::Instance ? LevelGenerator::Instance->GetSegmentForPosition(feet) : nullptr;
    bool fallen = segment && feet.y < segment->GetFootingY(feet.x) - BelowRoad;
    _renderer->sortingLayer = fallen ? road : beforeTheRoad;
    _renderer->order = fallen ? SegmentGroundMesh::OrderInPits : 0;
}

// The world scrolls past, and the air with it.
void SpineCharacterViewWorld::Update() {
    SpineCharacterViewBase::Update();
    if (_renderer) StandBehindEarth();
    Vec2 place = gameObject->Position().xy(), moved = place - std::exchange(_place, place);
    if (!_renderer || Time::deltaTime <= 0) return;
    float worldSpeed = WorldSpeed();
    _renderer->wind = Vec2{-worldSpeed, 0} - moved / Time::deltaTime;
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
