// A switch between the player's character and his pet.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class AvatarPreview;
struct EntityItemData;

class AvatarSelector final : public Component {
public:
    void Initialize(const EntityItemData& character, const EntityItemData& pet);   // selects the character, without raising OnSelect
    void Select(AvatarPreview* panel);
    void UpdateAvatars(const EntityItemData& character, const EntityItemData& pet);
    AvatarPreview* GetSelectedPanel() const { return selectedPanel.get(); }
    Event<int> OnSelect;                                  // 0 is the character, 1 the pet, and -1 neither

    void Describe(Fields& f);
private:
    void Mark(AvatarPreview* panel);
    std::vector<Ref<AvatarPreview>> views;                // the first is for the character, the second for the pet
    Ref<AvatarPreview> selectedPanel;
    Subscriptions _heard;
};
