// A card of changed rules in the carousel: a good and a bad one in opposite corners, or one alone in the middle.
#pragma once
#include "engine/scene/object.h"
#include "game/ui/ICarouselChild.h"

class CanvasGroup;
class GameplayModifierSO;
class UICardFlip;
struct ModifierCard;

class ModifierSlotUI final : public Component, public ICarouselChild {
public:
    void Initialize(const ModifierCard& card);
    void Initialize(const GameplayModifierSO* modifier);
    void TurnUp();                                        // shows the front of a card that was dealt face down
    void OnCarouselUpdate(float nearness) override;
    void Describe(Fields& f);
private:
    void ClearIcons();
    void AddIcon(const GameplayModifierSO* modifier, Vec2 corner);   // {0.5, 0.5}: the middle
    Ref<Template> iconTemplate, singleIconTemplate;       // without the second, a rule alone looks like those of a pair
    Ref<GameObject> iconContainer;                        // without: the slot itself
    float iconPadding = 8;                                // the distance of icons from their corners
    Ref<UICardFlip> flip;                                 // none: it is always face up
    Ref<CanvasGroup> canvasGroup;
    float minAlpha = 0.4f;                                // the opacity far from the middle of the carousel
    std::vector<Ref<GameObject>> _iconInstances;
};
