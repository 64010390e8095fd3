// The exploit card that was used for the run: it appears in the middle, and flies to the icons of its modifiers while the player gets
// ready.
#pragma once
#include "engine/scene/component.h"

class CanvasGroup;
class ExploitSlot;
class ExploitSO;
class RectTransform;

class HUDCardModule final : public Component {
public:
    void Bring(ExploitSO* card, RectTransform* rules);

    void OnDisable() override;
    void Describe(Fields& f);
private:
    Routine Fly(Ref<RectTransform> rules);
    Ref<ExploitSlot> card;
    Ref<CanvasGroup> group;                               // around the card
    float size = 1.8f, entranceDuration = 0.25f, rest = 0.6f, flightDuration = 0.45f;   // size: a factor for the card's usual size; the others are seconds
    RoutineHandle _flight;
};
