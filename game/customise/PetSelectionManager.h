// The pets' half of the customisation screen. A pet that isn't hatched yet is shown as its egg, which the player buys, carries
// through his runs and hatches.
#pragma once
#include "game/customise/EntitySelection.h"

class PetData;

class PetSelectionManager final : public EntitySelection {
public:
    ActionButtonState GetActionButtonState() const override;
    void PerformAction() override;
    void UpdatePreview() override;
    void Cheer() override;
    void Describe(Fields& f);
private:
    int FindSelectedIndex() const override;
    std::vector<Ref<SkinData>> SkinsAt(int index) const override;
    SkinData* WornAt(int index) const override;
    void OnEntityClicked(int index) override;

    void SelectPet(PetData* pet);
    void SelectEgg(PetData* pet);
    void TryHatchEgg(PetData* pet);
    void Hatch(PetData* pet);                             // pays for the pet and shows the ceremony
    void OnEvolveButtonClicked(int index);
    void ShowEvolved(int index);

    Ref<SoundEventSO> evolvedSound;
    Ref<Template> evolvedEffect;                          // it appears on the card of a pet that has evolved
};
