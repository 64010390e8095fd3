// All that is needed to draw a pet or an egg, and its loader.
#pragma once
#include "engine/draw/material.h"
#include "engine/skeleton/data.h"
#include "game/profile/IdleSelection.h"
#include "game/profile/PetData.h"
#include "game/profile/VisualsLoader.h"

// The names of a pet's animations in its skeleton, and their timing. Empty names get these defaults.
class PetAnimationsSO final : public Asset {
public:
    std::vector<std::string> idleAnims{"idle"};
    IdleSelectionMode idleMode = IdleSelectionMode::Random;
    std::string run = "run", special = "special";
    std::string jumpStart = "jump_start", jumpUp = "jump_up", jumpDown = "jump_down", jumpLand = "jump_land";
    float defaultMix = 0.08f;                             // seconds of blending between two animations
    float minRunTimeScale = 0.6f, maxRunTimeScale = 2;    // how far the run follows the speed of the world

    std::string GetNextIdle(int& state) const { return idleAnims.empty() ? "idle" : NextIdle(idleAnims, idleMode, state); }
    void OnValidate() override;
    void Describe(Fields& f);
};

class PetVisualsSO final : public Asset {
public:
    Ref<SkeletonData> skeletonData;
    Ref<PetAnimationsSO> animations;
    std::vector<std::string> spineSkinOverrides;          // skins that previews in menus combine
    std::vector<Ref<SkinData>> skins;
    Ref<Template> vfxPrefab;                              // an effect that moves with the pet
    void Describe(Fields& f);
};

struct PetAssetLoader : VisualsLoader<PetData, PetVisualsSO> {};

class EggVisualsSO final : public Asset {
public:
    Ref<SkeletonData> skeletonData;
    Ref<Material> skeletonUIMaterial;                     // the material in menus
    std::vector<std::string> spineSkinOverrides;
    float spineScaleUI = 1, spineYOffsetUI = 0, spineCeremonyScale = 1;
    std::string idleAnimation = "idle", shakeAnimation = "shake", hatchAnimation = "hatch";
    void Describe(Fields& f);
};
