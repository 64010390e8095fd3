// One level in the row of the level selection: a chip on the circuit. Green: finished; cyan: unlocked; steel: locked.
#pragma once
#include "engine/base/event.h"
#include "game/uifx/CarouselItem.h"

class Button;
class Graphic;
class Image;
class MaterialDimController;
class LevelInfoSO;
class Sprite;
class Text;
class UIDenyShake;
class PriceTag;
class UIUnlockTransition;

struct MaterialDimPreset {
    float saturation, value, emission;
    void Describe(Fields& f) { FIELDS(saturation, value, emission); }
};

class LevelPanel final : public CarouselItem {
public:
    void Setup(int index, const LevelInfoSO& level, bool unlocked, bool selected);
    void SetStars(int earned, int max);                   // a locked level shows none
    void SetUnlocked(int earnedStars, int maxStars, bool animated);
    void SetSelected(bool selected);
    void ShowAffordable(bool affordable);                 // true: its price pulses, and its lock hops
    void MarkAsNew(bool isNew);
    bool IsUnlocked() const { return isUnlocked; }
    bool IsDone() const { return isUnlocked && _earnedStars > 0; }
    Color StateColor() const;

    Event<int> OnClicked, OnUnlockRequested;              // OnClicked is for an unlocked level, OnUnlockRequested for a locked one

    void BeginEntrance();                                 // until it is complete, the entrance animation controls the scale
    void CompleteEntrance();

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    void OnPanelClicked();
    void OnUnlockMidpoint();
    void ShowState();
    MaterialDimPreset WantedDim() const;

    Ref<Button> button;
    Ref<Image> iconImage;
    Ref<Text> numberText, nameText;
    Ref<PriceTag> priceText;
    Ref<GameObject> lockIcon, selectedHighlight, newMark;
    Ref<GameObject> cheer;                                // it appears round a level that was just unlocked
    std::vector<Ref<Graphic>> stateColorTargets;          // these get the colour of the level's state, and keep their opacity
    std::vector<Ref<Graphic>> frameColorTargets;          // these get the level's own colour, and keep their opacity
    Color doneColor, openColor, lockedColor;
    float deselectScale = 1, selectBaseScale = 1.15f;
    Ref<Image> currencyMiniIcon;
    Ref<Sprite> coinSprite, gemSprite;
    std::vector<Ref<Image>> starImages;
    Ref<Sprite> starFilledSprite, starEmptySprite;
    MaterialDimPreset selectedDim{1, 1, 0}, unselectedDim{0.75f, 0.9f, 0}, lockedDim{0.45f, 0.75f, 0};
    // The object's own components, where they are missing:
    Ref<MaterialDimController> materialDimController;
    Ref<UIDenyShake> denyShake;
    Ref<UIUnlockTransition> unlockTransition;

    int levelIndex = 0;
    bool isUnlocked = false, isSelected = false;
    int _earnedStars = 0, _maxStars = 0;
};
