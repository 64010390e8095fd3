// The characters' half of the customisation screen.
#pragma once
#include "game/customise/EntitySelection.h"

class CharacterData;

class CharacterSelectionManager final : public EntitySelection {
public:
    ActionButtonState GetActionButtonState() const override;
    void PerformAction() override;
    void UpdatePreview() override;
    void Cheer() override;
private:
    int FindSelectedIndex() const override;
    std::vector<Ref<SkinData>> SkinsAt(int index) const override;
    SkinData* WornAt(int index) const override;
    void SelectCharacter(CharacterData* character);
};
