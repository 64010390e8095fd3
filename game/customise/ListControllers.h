// The lists of the customisation screen. They differ only in what their cards show.
#pragma once
#include "game/customise/EntityListControllerBase.h"

class CharacterData;
class PurchaseDialogService;
class SkinData;

class AvatarListController final : public EntityListControllerBase {
public:
    static std::vector<CharacterData*> Characters();      // all characters in the order of the catalogue
    int EntityCount() const override;
    EntityItemData GetEntity(int index) const override;
};

class PetListController final : public EntityListControllerBase {
public:
    int EntityCount() const override;
    EntityItemData GetEntity(int index) const override;   // describes the pet, or its egg while the player hasn't got it
};

// The selected skin is worn. One that has a price is bought first, which takes a tap.
class SkinListController final : public EntityListControllerBase {
public:
    void Initialize(PurchaseDialogService* purchaseService);
    void Build(std::vector<Ref<SkinData>> skins, const SkinData* worn);
    Event<> OnWorn;                                       // raised when the player has put on another skin

    int EntityCount() const override { return int(_skins.size()); }
    EntityItemData GetEntity(int index) const override;
private:
    void OnSkinClicked(int index);
    void OnSkinSelected(int index);
    void Wear(SkinData* skin);

    std::vector<Ref<SkinData>> _skins;
    Ref<PurchaseDialogService> _purchaseService;
};
