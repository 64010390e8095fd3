#include "game/store/EvolutionTimelineBuilder.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/profile/PetData.h"

ASSET(EvolutionTimelineSettingsSO)
void EvolutionTimelineSettingsSO::Describe(Fields& f) {
    FIELDS(stageItemPrefab, arrowPrefab, evolutionBodyPrefab, colorUnlocked, colorCurrentTint, colorLockedSilhouette, colorLabel, colorLabelCurrent, colorLabelLocked);
}
const EvolutionTimelineSettingsSO* EvolutionTimelineSettingsSO::Instance() { return Assets::Find<EvolutionTimelineSettingsSO>("EvolutionTimelineSettings"); }

std::string EvolutionTimelineBuilder::GetFormattedLabel(int stageNum, const std::string& suffix) {
    const std::string label = "<b>" + FillIn(LocalizeOr("PET_EVOLUTION_STAGE_LABEL", "STAGE {0}"), stageNum) + "</b>";
    return suffix.empty() ? label : label + "\n<size=80%>" + suffix + "</size>";
}

void EvolutionTimelineBuilder::Build(GameObject* container, const PetData* pet, int currentStage) {
    const auto* look = EvolutionTimelineSettingsSO::Instance();
    if (!container || !pet || !pet->evolution || !look || !look->stageItemPrefab) return;
    int shown = 0;
    auto add = [&](int stage, const Ref<Sprite>& icon, const std::string& suffix = "") {
        if (shown > 0 && look->arrowPrefab) Instantiate(look->arrowPrefab.get(), container);
        GameObject* item = Instantiate(look->stageItemPrefab.get(), container);
        const bool isAhead = stage > currentStage, isCurrent = stage == currentStage;
        const Color labelColor = isAhead ? look->colorLabelLocked : isCurrent ? look->colorLabelCurrent : look->colorLabel;
        if (auto image = item->FindChild("icon")->GetComponent<Image>()) {
            image->sprite = icon;
            image->color = isAhead ? look->colorLockedSilhouette : isCurrent ? look->colorCurrentTint : look->colorUnlocked;
        }
        item->FindChild("frame")->GetComponent<Image>()->color = labelColor;
        auto label = item->FindChild("label")->GetComponent<Text>();
        label->text = GetFormattedLabel(shown++, suffix);
        label->color = labelColor;
    };

    if (pet->egg && pet->egg->eggIcon) add(-1, pet->egg->eggIcon);
    add(0, pet->icon);
    for (int stage = 1; const EvolutionStage* record = pet->evolution->GetStage(stage); stage++)
        add(stage, record->iconOverride ? record->iconOverride : pet->icon, record->displaySuffix);
}
