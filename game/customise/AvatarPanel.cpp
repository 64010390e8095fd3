#include "game/customise/AvatarPanel.h"
#include "engine/base/text.h"
#include "engine/skeleton/graphic.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/profile/CharacterVisualsSO.h"

static constexpr int NumberedIdles = 3;

COMPONENT(AvatarPanel)
void AvatarPanel::Describe(Fields& f) {
    FIELDS(iconImage, nameText, selectedHighlight, spineContainer, spineScale, outlineScale, idleAnimationOverride, enableOutlineOnSelected, outlineColor);
}

void AvatarPanel::Awake() { if (auto button = GetComponent<Button>()) _heard.Add(button->onClick, this, &AvatarPanel::HandleClick); }

void AvatarPanel::Setup(const CharacterData* data) {
    currentData = data;
    if (!data) return;
    CharacterAssetLoader::Load(data);
    SetText(nameText, data->DisplayName());
    if (iconImage) iconImage->gameObject->SetActive(false);
    EnsureSkeletonGraphic(*data);
    SetSelected(false);
}

void AvatarPanel::SetSelected(bool selected) {
    if (selectedHighlight) selectedHighlight->SetActive(selected);
    SetAnimated(selected);
    if (outlineGraphic) outlineGraphic->gameObject->SetActive(selected && outlineGraphic->IsValid());
}

void AvatarPanel::EnsureSkeletonGraphic(const CharacterData& data) {
    GameObject* parent = spineContainer ? spineContainer.get() : gameObject;
    auto make = [parent](const char* name) {
        auto* graphic = (new GameObject(name, parent))->AddComponent<SkeletonGraphic>();
        graphic->raycastTarget = false;
        return graphic;
    };
    if (enableOutlineOnSelected && !outlineGraphic) outlineGraphic = make("SkeletonGraphic_Outline");
    if (!skeletonGraphic) skeletonGraphic = make("SkeletonGraphic");

    const CharacterVisualsSO* visuals = data.Visuals();
    for (auto& graphic : {skeletonGraphic, outlineGraphic}) {
        if (!graphic) continue;
        graphic->data = visuals ? visuals->skeletonData : nullptr;
        graphic->Rebuild();
        graphic->gameObject->SetLocalScale(Vec3{1, 1, 1} * (spineScale * (graphic == outlineGraphic ? outlineScale : 1)));
    }
    if (!outlineGraphic) return;
    outlineGraphic->color = outlineColor;
    outlineGraphic->material = Assets::Find<Material>("skeleton");
    outlineGraphic->block.SetColor("_Black", outlineColor);   // dark parts have it, too
}

void AvatarPanel::SetAnimated(bool animated) {
    const std::string idle = animated ? ResolveIdleAnimationName() : "";
    for (auto& graphic : {skeletonGraphic, outlineGraphic}) {
        if (!graphic || !graphic->IsValid()) continue;
        graphic->state.Clear();
        graphic->skeleton.SetToSetupPose();
        if (!idle.empty()) graphic->state.Play(0, idle, true);
        graphic->frozen = !animated;
        graphic->Step(0);
    }
}

std::string AvatarPanel::ResolveIdleAnimationName() const {
    if (!idleAnimationOverride.empty()) return idleAnimationOverride;
    const SkeletonData* skeleton = skeletonGraphic ? skeletonGraphic->data.get() : nullptr;
    if (!skeleton) return "";
    const CharacterVisualsSO* visuals = CharacterAssetLoader::Load(currentData.get());   // another panel may have loaded those of its character since
    const std::string base = visuals && visuals->animations && !visuals->animations->idleBaseName.empty() ? visuals->animations->idleBaseName : "idle";
    if (skeleton->HasAnimation(base)) return base;
    for (int i = 1; i <= NumberedIdles; i++) if (skeleton->HasAnimation(base + std::to_string(i))) return base + std::to_string(i);
    for (auto& animation : skeleton->Animations()) if (ToLower(animation.name).find("idle") != std::string::npos) return animation.name;
    return "";
}
