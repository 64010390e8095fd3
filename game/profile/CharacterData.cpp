/*
 * Describes the fields of character assets and answers what a character is called, which
 * animations it can play and which visuals it has. Names come from the localization key when there
 * is one. Animation names from the asset are checked against a skeleton, so callers get only those
 * that exist there. Visuals belong to CharacterAssetLoader: a character merely asks whether the
 * loaded set is its own.
 */
#include "game/profile/CharacterData.h"
#include "game/core/Logger.h"
#include "game/core/calls.h"
#include "game/profile/CharacterVisualsSO.h"

ASSET(CharacterData)
ASSET(CharacterListSO)
ASSET(CharacterVisualsSO)
ASSET(CharacterAnimationsSO)
ASSET(SkinData)
ASSET(DashVfxOverrideSO)

void CharacterData::Describe(Fields& f) { PricedAsset::Describe(f); FIELDS(characterName, nameKey, icon, visualsResourcePath); }
void CharacterListSO::Describe(Fields& f) { FIELDS(characters); }
void CharacterVisualsSO::Describe(Fields& f) {
    FIELDS(skeletonData, animations, spineSkinOverrides, skeletonUIMaterial, dynamicPoseSprite, dashVfxOverride, skins);
}
void CharacterAnimationsSO::Describe(Fields& f) {
    FIELDS(run, idleBaseName, idleAnims, idleMode, slideStart, slideActive, slideEnd, jumpStart, jumpUp, jumpDown, jumpLand, airJumpStart, dashStart, dashMain, dashStop, celebrate,
           tired, hit, blinkBaseName, blinkAnims, blinkMinDelay, blinkMaxDelay, defaultMix, minRunTimeScale, maxRunTimeScale);
}
// PricedAsset::Describe comes first here because FIELDS names only the members given to it;
// without that call, price and currency would be left out.
void SkinData::Describe(Fields& f) { PricedAsset::Describe(f); FIELDS(skinName, nameKey, icon); }
void DashVfxOverrideSO::Describe(Fields& f) { FIELDS(dashSpineMaterial); }

// ---- animations ----

const std::string& CharacterAnimationsSO::GetNextIdle(int& state) const {
    // NextIdle takes the remainder by the list's size and indexes it, so an empty list must not
    // reach it. In that case `state` stays as it was.
    return idleAnims.empty() ? idleBaseName : NextIdle(idleAnims, idleMode, state);
}

// Without a skeleton nothing can be checked, so the result is empty. Names keep the order of the
// list.
static std::vector<std::string> ThoseOf(const SkeletonData* skeleton, const std::vector<std::string>& list, const std::string& base) {
    std::vector<std::string> found;
    if (!skeleton) return found;
    for (auto& name : list) if (skeleton->HasAnimation(name)) found.push_back(name);
    // A list that was filled in decides alone: if the skeleton has none of its names, the result
    // is empty and the base name isn't tried.
    if (!list.empty()) return found;
    if (skeleton->HasAnimation(base)) found.push_back(base);
    // Numbering begins at 1 and stops at the first gap: with idle, idle1 and idle3 in the
    // skeleton, the result is idle and idle1.
    for (int i = 1; skeleton->HasAnimation(base + std::to_string(i)); i++) found.push_back(base + std::to_string(i));
    return found;
}
std::vector<std::string> CharacterAnimationsSO::GetEffectiveIdleList(const SkeletonData* skeleton) const {
    return ThoseOf(skeleton, idleAnims, idleBaseName.empty() ? "idle" : idleBaseName);
}
std::vector<std::string> CharacterAnimationsSO::GetEffectiveBlinkList(const SkeletonData* skeleton) const {
    return ThoseOf(skeleton, blinkAnims, blinkBaseName.empty() ? "blink" : blinkBaseName);
}

// ---- characters ----

static std::string NameOr(const std::string& key, const std::string& name) { return key.empty() ? name : LocalizeOr(key, name); }
std::string CharacterData::DisplayName() const { return NameOr(nameKey, characterName); }
std::string SkinData::DisplayName() const { return NameOr(nameKey, SkinName()); }

// The loader is asked about this very object, so a character whose visuals aren't the current ones
// gets nullptr rather than another's.
CharacterVisualsSO* CharacterData::Visuals() const { return CharacterAssetLoader::IsLoaded(this) ? CharacterAssetLoader::Current() : nullptr; }
void CharacterData::TellMissingVisuals() const {
    // A character without a path has nothing that could fail to load, so it gives no warning.
    if (!visualsResourcePath.empty()) Logger::LogWarning("[CharacterAssetLoader] Failed to load visuals at 'assets/" + visualsResourcePath + "'");
}
