// The lists of the customisation screen. They differ only in what their cards show.
#pragma once
#include "game/customise/EntityListControllerBase.h"

class SkinData;

class AvatarListController final : public EntityListControllerBase {
public:
    int EntityCount() const override;
    EntityItemData GetEntity(int index) const override;
};

class PetListController final : public EntityListControllerBase {
public:
    int EntityCount() const override;
    EntityItemData GetEntity(int index) const override;   // of the pet, or of its egg while the player hasn't got it
};

class SkinListController final : public EntityListControllerBase {
public:
    void Build(std::vector<Ref<SkinData>> skins, int selected);
    int EntityCount() const override { return int(_skins.size()); }
    EntityItemData GetEntity(int index) const override;
private:
    std::vector<Ref<SkinData>> _skins;
};
