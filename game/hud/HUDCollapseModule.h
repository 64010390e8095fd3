// The distance to the collapsing wall. Shown only while the wall moves; a warning sign blinks when it is close, with a hint for
// players who haven't dashed yet.
#pragma once
#include "engine/scene/component.h"

class GameObject;
class GameplayManager;
class Image;

class HUDCollapseModule final : public Component {
public:
    void Attach(GameplayManager* run);                    // `run` is the run whose wall is shown, or nullptr

    void Update() override;
    void Describe(Fields& f);

private:
    void Show(bool visible);
    Color GetGapColor() const;

    Ref<GameObject> barRoot;
    Ref<Image> gapFill, warningIcon;
    Ref<GameObject> dashHint;
    Color safeColor{0.2f, 0.8f, 1, 1}, warningColor{1, 0.6f, 0, 1}, criticalColor{1, 0.1f, 0.1f, 1};
    float pulseSpeed = 4, pulseMinAlpha = 0.3f;           // pulseSpeed is in blinks per second

    Ref<GameplayManager> _run;
    bool _visible = false, _hasDashed = false;
};
