// What the player can put into the running level: platforms, trampolines, portals.
#pragma once
#include "engine/draw/sprite.h"
#include "engine/scene/assets.h"

class PlaceableItemSO final : public Asset {
public:
    std::string itemId;                                   // the key in the inventory
    Ref<Template> prefab;
    Ref<Sprite> icon;
    Color previewTint{1, 1, 1, 0.5f};                     // the colour while the item is being placed

    const std::string& Id() const { return itemId; }
    bool HasPrefab() const { return bool(prefab); }
    int GetOwnedCount() const;                            // 0 before there is a profile
    bool HasAmount(int amount) const { return GetOwnedCount() >= amount; }
    void Describe(Fields& f);
};

class PlaceableCatalogSO final : public Asset {
public:
    std::vector<Ref<PlaceableItemSO>> items;
    PlaceableItemSO* GetById(std::string_view itemId) const;   // nullptr when there is none
    bool Contains(std::string_view itemId) const { return GetById(itemId); }
    std::vector<PlaceableItemSO*> GetAll() const;         // all items in the order of the list, without missing ones
    void OnValidate() override;
    void Describe(Fields& f);
};
