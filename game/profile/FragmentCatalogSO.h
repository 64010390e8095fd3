// Fragment items as content: found by id, by category, or by the role they play, such as the one that a chest gives.
#pragma once
#include "engine/draw/sprite.h"

class FragmentItemSO final : public Asset {
public:
    std::string itemId, displayNameKey;
    Ref<Sprite> icon;
    std::string category;
    void Describe(Fields& f);
};

struct RoleMapping {
    std::string role;
    Ref<FragmentItemSO> item;
    void Describe(Fields& f);
};

class FragmentCatalogSO final : public Asset {
public:
    std::vector<Ref<FragmentItemSO>> items;
    std::vector<RoleMapping> roles;

    FragmentItemSO* GetById(std::string_view id) const;   // case-sensitive; nullptr when there is none
    FragmentItemSO* GetByRole(std::string_view role) const;
    std::vector<FragmentItemSO*> GetByCategory(std::string_view category) const;
    void Describe(Fields& f);
};
