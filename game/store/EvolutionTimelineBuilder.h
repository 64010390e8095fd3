// A pet's evolution: its egg, its base form and every stage, each as a card. Later ones are silhouettes.
#pragma once
#include "engine/scene/assets.h"

class PetData;

class EvolutionTimelineSettingsSO final : public Asset {
public:
    static const EvolutionTimelineSettingsSO* Instance(); // the asset EvolutionTimelineSettings, or nullptr

    Ref<Template> stageItemPrefab;                        // with children "icon", "frame" and "label"
    Ref<Template> arrowPrefab;
    Ref<Template> evolutionBodyPrefab;                    // what the dialog shows: "topText", "timeline" and "bottomText"
    Color colorUnlocked, colorCurrentTint{0.5f, 1, 0.7f, 1}, colorLockedSilhouette{0, 0, 0, 1};   // colours of icons
    Color colorLabel{0.8f, 0.9f, 1, 1}, colorLabelCurrent{0.4f, 1, 0.6f, 1}, colorLabelLocked{0.35f, 0.35f, 0.45f, 0.85f};   // colours of labels and frames
    void Describe(Fields& f);
};

struct EvolutionTimelineBuilder {
    static void Build(GameObject* container, const PetData* pet, int currentStage);   // a stage of -1 means an egg. The container needs a layout
    static std::string GetFormattedLabel(int stageNum, const std::string& suffix);
};
