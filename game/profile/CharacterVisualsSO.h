// All that is needed to draw a character, and its loader.
#pragma once
#include "engine/draw/material.h"
#include "engine/skeleton/data.h"
#include "game/profile/CharacterData.h"
#include "game/profile/IdleSelection.h"
#include "game/profile/SkinData.h"
#include "game/profile/VisualsLoader.h"

// The names of a character's animations in its skeleton, and their timing. What has no name is left out.
class CharacterAnimationsSO final : public Asset {
public:
    std::string run = "run";
    std::string idleBaseName = "idle";                    // used without a list: this animation, and those numbered idle1, idle2 ...
    std::vector<std::string> idleAnims{"idle"};
    IdleSelectionMode idleMode = IdleSelectionMode::Random;
    std::string slideStart, slideActive, slideEnd;
    std::string jumpStart, jumpUp, jumpDown, jumpLand;
    std::string airJumpStart;                             // for a second jump in the air. If empty, it is like the first
    std::string dashStart, dashMain, dashStop;
    std::string celebrate;                                // plays when something was won
    std::string tired;                                    // plays after a run
    std::string hit;                                      // plays over whatever else does
    std::string blinkBaseName = "blink";                  // for the eyes, over whatever else plays. It is numbered like idleBaseName
    std::vector<std::string> blinkAnims;
    float blinkMinDelay = 2, blinkMaxDelay = 6;           // seconds
    float defaultMix = 0.08f;                             // seconds of blending between two animations
    float minRunTimeScale = 0.6f, maxRunTimeScale = 2;    // how far the run follows the speed of the world

    const std::string& GetDefaultIdle() const { return idleAnims.empty() ? idleBaseName : idleAnims[0]; }
    const std::string& GetNextIdle(int& state) const;     // `state` belongs to the caller and begins at -1

    // Only those that the skeleton has.
    std::vector<std::string> GetEffectiveIdleList(const SkeletonData* skeleton) const;
    std::vector<std::string> GetEffectiveBlinkList(const SkeletonData* skeleton) const;
    void Describe(Fields& f);
};

// What a character changes in the effects of its dash.
class DashVfxOverrideSO final : public Asset {
public:
    Ref<Material> dashSpineMaterial;
    bool HasMaterialOverride() const { return bool(dashSpineMaterial); }
    void Describe(Fields& f);
};

class CharacterVisualsSO final : public Asset {
public:
    Ref<SkeletonData> skeletonData;
    Ref<CharacterAnimationsSO> animations;
    std::vector<std::string> spineSkinOverrides;          // skins that previews in menus combine
    Ref<Material> skeletonUIMaterial;                     // the material in menus
    Ref<Sprite> dynamicPoseSprite;                        // its picture in the main menu. Without one, it is the icon
    Ref<DashVfxOverrideSO> dashVfxOverride;
    std::vector<Ref<SkinData>> skins;
    void Describe(Fields& f);
};

struct CharacterAssetLoader : VisualsLoader<CharacterData, CharacterVisualsSO> {};
