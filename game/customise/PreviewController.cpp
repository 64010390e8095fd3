#include "game/customise/PreviewController.h"
#include "engine/skeleton/graphic.h"
#include "game/pet/SpinePetViewUI.h"
#include "game/player/SpineCharacterViewUI.h"
#include "game/profile/EntityItemData.h"
#include "game/profile/PetVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/uifx/UIScaleAnimator.h"

namespace {
constexpr float ShortestIdlePause = 1.5f, LongestIdlePause = 3.5f;   // seconds
constexpr float CheerPunch = 1.12f, CheerTime = 0.2f;
}

COMPONENT(PreviewController)
void PreviewController::Describe(Fields& f) { FIELDS(characterPreviewContainer, petPreviewContainer, previewPanelRoot, previewScaleMultiplier, cheerEffect); }

void PreviewController::Show() { (previewPanelRoot ? previewPanelRoot.get() : gameObject)->SetActive(true); }
void PreviewController::Hide() { (previewPanelRoot ? previewPanelRoot.get() : gameObject)->SetActive(false); }

void PreviewController::DestroyCharacterPreview() { if (currentCharacterPreview) Destroy(currentCharacterPreview.get()); }
void PreviewController::DestroyPetPreview() { if (currentPetPreview) Destroy(currentPetPreview.get()); }
void PreviewController::Clear() {
    DestroyCharacterPreview();
    DestroyPetPreview();
}

GameObject* PreviewController::MakePlace(const std::string& name, const Ref<GameObject>& container) {
    auto* place = new GameObject(name, container ? container.get() : gameObject);
    RectTransform::Need(place)->SetSizeDelta({});
    return place;
}

void PreviewController::ShowCharacter(const CharacterData* character, const SkinData* skin) {
    DestroyCharacterPreview();
    Show();
    const CharacterVisualsSO* visuals = CharacterAssetLoader::Load(character);
    if (!visuals || !visuals->skeletonData) return;
    currentCharacterPreview = MakePlace(character->characterName + "_UIPreview", characterPreviewContainer);
    auto* view = currentCharacterPreview->AddComponent<SpineCharacterViewUI>();
    view->Initialize(character);
    view->SetSkin(skin);
    view->PlayIdle();
    view->StartIdleCycle(ShortestIdlePause, LongestIdlePause, false);
}

void PreviewController::ShowPet(const PetData* pet, const SkinData* skin) {
    DestroyPetPreview();
    Show();
    if (!pet) return;
    currentPetPreview = MakePlace(pet->petName + "_UIPreview", petPreviewContainer);
    currentPetPreview->SetLocalScale(Vec3{1, 1, 1} * (pet->spineScaleUI * previewScaleMultiplier));
    auto* view = currentPetPreview->AddComponent<SpinePetViewUI>();
    view->Init(pet);
    if (skin) view->SetSkin(skin);
    view->PlayIdle();
}

void PreviewController::ShowEgg(const EggDefinitionSO* egg) {
    DestroyPetPreview();
    Show();
    const EggVisualsSO* visuals = egg ? egg->LoadVisuals() : nullptr;
    if (!visuals || !visuals->skeletonData) return;
    currentPetPreview = MakePlace(egg->eggId + "_EggPreview", petPreviewContainer);
    currentPetPreview->SetLocalPosition({0, visuals->spineYOffsetUI * previewScaleMultiplier});
    currentPetPreview->SetLocalScale(Vec3{1, 1, 1} * (visuals->spineScaleUI * previewScaleMultiplier));
    auto* skeleton = currentPetPreview->AddComponent<SkeletonGraphic>();
    skeleton->data = visuals->skeletonData;
    skeleton->material = visuals->skeletonUIMaterial;
    skeleton->skins = visuals->spineSkinOverrides;
    skeleton->animation = visuals->idleAnimation;
    skeleton->Rebuild();
}

bool PreviewController::ShowEntity(const EntityItemData& data) {
    Clear();
    auto* profile = PlayerManager::Instance.get();
    if (data.character) {
        ShowCharacter(data.character.get(), profile ? profile->WornBy(data.character.get()) : nullptr);
        if (currentCharacterPreview) currentCharacterPreview->GetComponent<SpineCharacterViewUI>()->StartIdleCycle(0, 0, false);   // it never stands still
    } else if (data.isEgg) ShowEgg(data.pet->egg.get());
    else if (data.pet) ShowPet(data.pet.get(), profile ? profile->WornBy(data.pet.get()) : nullptr);
    return currentCharacterPreview || currentPetPreview;
}

void PreviewController::CheerCharacter() {
    if (!currentCharacterPreview) return;
    currentCharacterPreview->GetComponent<SpineCharacterViewUI>()->Celebrate();
    CelebrateAt(currentCharacterPreview.get());
}

void PreviewController::CheerPet() {
    if (!currentPetPreview) return;
    auto view = currentPetPreview->GetComponent<SpinePetViewUI>();
    if (view) view->Celebrate();                          // an egg only hops
    CelebrateAt(currentPetPreview.get());
}

void PreviewController::Cheer() {
    CheerCharacter();
    CheerPet();
}

void PreviewController::SetColor(const Color& color) {
    for (auto& figure : {currentCharacterPreview, currentPetPreview})
        if (figure) ForEachInChildren<SkeletonGraphic>(*figure, [&color](SkeletonGraphic& skeleton) { skeleton.color = color; });
}

void PreviewController::CelebrateAt(GameObject* figure) {
    figure->GetOrAddComponent<UIScaleAnimator>()->Punch(CheerPunch, CheerTime);
    if (cheerEffect) Instantiate(cheerEffect.get(), figure);
}
