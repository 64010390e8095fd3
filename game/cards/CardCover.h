// The back of a card that nobody has seen yet: it comes in, trembles harder and harder, and turns away for its front. On real time.
#pragma once
#include "engine/scene/component.h"

class CanvasGroup;

class CardCover final : public Component {
public:
    void Play(float duration);
    void Hide();                                          // hides it at once, when the player skips

    void Awake() override;
private:
    Routine Hover(float duration);
    Ref<CanvasGroup> _group;
};
