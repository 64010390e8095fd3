// A mode in the mode selection: what it is, how the player has done in it, and why he can't play it yet.
#pragma once
#include "engine/scene/assets.h"
#include "game/menus/ModeStatRow.h"
#include "game/uifx/CarouselItem.h"
#include <functional>

class AchievementDefinitionSO;
class CanvasGroup;
class GameModeCardPaletteSO;
class Graphic;
class Image;
class Material;
class Sprite;
class Text;
class UIDenyShake;
class UIGradient;

// A word in the corner of the card.
class ModeBadgeSO final : public Asset {
public:
    std::string labelKey, displayName;                    // the name stands in for a missing text
    Color backgroundColor{0.2f, 0.8f, 0.4f, 1}, textColor;
    Ref<Sprite> icon;
    bool animated = false;
    void Describe(Fields& f);
};

class ModeCard final : public CarouselItem {
public:
    void Setup(const std::string& modeName, const std::string& description, const Ref<Sprite>& iconSprite, const std::string& lockedReason, bool unlocked);
    void SetBadge(const ModeBadgeSO* badge);
    void SetStats(const std::vector<ModeStatData>& entries);
    using Completed = std::function<bool(const std::string& achievementId)>;
    void SetAchievementDetails(const std::vector<Ref<AchievementDefinitionSO>>& definitions, const Completed& isCompleted);
    void SetAchievements(int completed, int total);
    void ApplyPalette(const GameModeCardPaletteSO* palette);

    void PlayEntrance(float delay);                       // has to be called once
    void SetCentered(bool centered);
    void PlayDenyFeedback();

    void Awake() override;
    void Describe(Fields& f);
private:
    void ClearStats();
    void ClearAchievementIcons();
    void CompleteEntrance();
    void StartCenterEffects();

    Ref<Text> nameText, descriptionText, lockText;
    Ref<Image> icon;
    Ref<GameObject> lockOverlay;
    Ref<CanvasGroup> canvasGroup;
    Ref<GameObject> badgeRoot;
    Ref<Text> badgeLabel;
    Ref<Image> badgeBackground, badgeIcon;

    Ref<GameObject> statsContainer;
    Ref<Template> statRowPrefab;
    Ref<Text> highlightLabel, highlightValue;             // they show the first statistic, on a card without rows
    Ref<GameObject> progressRoot;
    Ref<Text> achievementCountText;
    Ref<Text> nextAchievementText;                        // it names the first achievement that isn't reached, and what it asks for
    Ref<GameObject> achievementIconsContainer;
    Ref<Template> achievementIconPrefab;                  // the template has an image
    Color achievementUnlockedColor, achievementLockedColor{0.3f, 0.3f, 0.3f, 0.5f};
    Ref<Material> achievementLockedMaterial;

    float entranceDuration = 0.3f, entranceStartScale = 0.6f, centerPunchScale = 1.08f, centerPunchDuration = 0.25f;
    Ref<UIDenyShake> denyShake;                           // default: the object's own component

    // What takes the palette's colours.
    std::vector<Ref<Graphic>> primaryImages, secondaryImages, frameImages, glowImages, dividerImages, iconTintImages, lockedOverlayImages;
    std::vector<Ref<UIGradient>> backgroundGradients, primaryGradients;
    std::vector<Ref<Graphic>> titleTexts, descriptionTexts, statLabelTexts, statValueTexts, lockedTexts;

    std::vector<Ref<ModeStatRow>> _statRows;
    std::vector<Ref<GameObject>> _achievementIcons;
    bool _entrancePlayed = false, _isCentered = false, _isUnlocked = false;
};
