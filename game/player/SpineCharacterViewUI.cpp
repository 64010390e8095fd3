#include "game/player/SpineCharacterViewUI.h"

COMPONENT(SpineCharacterViewUI)
void SpineCharacterViewUI::Describe(Fields& f) { SpineCharacterViewBase::Describe(f); FIELDS(instantiateSkeletonUIMaterial, wind); }

SkeletonPlayer* SpineCharacterViewUI::AcquireSkeleton(const CharacterVisualsSO* visuals) {
    if (!visuals || !visuals->skeletonData) return nullptr;
    auto* graphic = FindOrAddSkeleton<SkeletonGraphic>("SpineSkeleton(UI)");
    if (_graphic != graphic) _usualMaterial = graphic->material;
    _graphic = graphic;
    _graphic->frozen = false;
    _graphic->unscaledTime = true;
    _graphic->wind = wind;
    if (_graphic->timeScale <= 0) _graphic->timeScale = 1;
    _graphic->material = visuals->skeletonUIMaterial ? visuals->skeletonUIMaterial : _usualMaterial;
    if (visuals->skeletonUIMaterial && instantiateSkeletonUIMaterial) _graphic->OwnMaterial();
    _graphic->data = visuals->skeletonData;
    _graphic->skins = visuals->spineSkinOverrides;
    _graphic->Rebuild();
    return _graphic.get();
}

void SpineCharacterViewUI::BeginFlash(const FlashEffectConfigSO& flash) {
    _flashFrom = _graphic->color;
    _flashTo = (viewConfig ? viewConfig->flashColor : flash.color).WithAlpha(_flashFrom.a);
}
void SpineCharacterViewUI::ShowFlash(float strength) { _graphic->color = Lerp(_flashFrom, _flashTo, strength); }
