// All that is needed to draw a character.
#pragma once
#include "game/player/CharacterAnimationsSO.h"
#include "game/player/DashVfxOverrideSO.h"
#include "game/player/SkinData.h"

class CharacterVisualsSO final : public Asset {
public:
    Ref<SkeletonData> skeletonData;
    Ref<CharacterAnimationsSO> animations;
    std::vector<std::string> spineSkinOverrides;          // skins that previews in menus wear together
    Ref<Material> skeletonUIMaterial;                     // in menus
    Ref<Sprite> dynamicPoseSprite;                        // its picture in the main menu; none: the icon
    Ref<DashVfxOverrideSO> dashVfxOverride;
    std::vector<Ref<SkinData>> skins;
    void Describe(Fields& f);
};
