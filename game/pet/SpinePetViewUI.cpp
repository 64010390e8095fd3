#include "game/pet/SpinePetViewUI.h"
#include "engine/skeleton/graphic.h"
#include "game/core/Logger.h"
#include "game/profile/PetVisualsSO.h"

static constexpr float CanvasUnits = 100;                 // per world unit
static constexpr Vec2 Breeze{-3, 3};                      // units per second: long ears don't hang into the face

COMPONENT(SpinePetViewUI)
void SpinePetViewUI::Describe(Fields& f) { FIELDS(skeletonContainer); }

void SpinePetViewUI::Init(const PetData* petData) {
    const PetVisualsSO* visuals = PetAssetLoader::Load(petData);
    if (!visuals) return;
    if (_vfxInstance) Destroy(_vfxInstance.get());        // it belongs to the pet before this one
    if (visuals->vfxPrefab) {
        _vfxInstance = Instantiate(visuals->vfxPrefab.get(), gameObject);
        _vfxInstance->SetLocalPosition(_vfxInstance->LocalPosition() * CanvasUnits);
        _vfxInstance->SetLocalScale(_vfxInstance->LocalScale() * Vec3{CanvasUnits, CanvasUnits, 1});
    }
    GameObject* container = skeletonContainer ? skeletonContainer.get() : gameObject;
    SkeletonGraphic* graphic = container->GetComponentInChildren<SkeletonGraphic>(true);
    if (!graphic) graphic = (new GameObject("Spine", container))->AddComponent<SkeletonGraphic>();
    graphic->gameObject->SetLocalPosition({0, petData->spineYOffsetUI});
    graphic->raycastTarget = false;
    graphic->wind = Breeze;
    graphic->skins = visuals->spineSkinOverrides;
    _heard.Clear();
    _spineAnimator.Initialize(graphic, *petData);
}

void SpinePetViewUI::SetSkin(const SkinData* skin) {
    if (skin) _spineAnimator.SetSkin(*skin);
    else Logger::LogWarning("SpinePetViewUI.SetSkin: skin null");
}

void SpinePetViewUI::PlayIdle() { Await(_spineAnimator.PlayNextIdle()); }

void SpinePetViewUI::Celebrate() {
    if (TrackEntry* cheer = _spineAnimator.PlayCheer()) Await(cheer); else PlayIdle();
}

void SpinePetViewUI::PlayRun() {
    _heard.Clear();
    _spineAnimator.PlayRun();
}

void SpinePetViewUI::Await(TrackEntry* entry) {
    _heard.Clear();
    if (entry) _heard.Add(entry->OnComplete, this, &SpinePetViewUI::PlayIdle);
}
