// The lives as a row of hearts: one for each possible life, of which the remaining ones are lit.
#pragma once
#include "engine/scene/object.h"

class Canvas;
class HeartController;
class Image;
class RectTransform;

class HUDHeartsModule final : public Component {
public:
    void Initialize(int maxHearts);                       // builds the row anew, with all hearts lit
    void UpdateHearts(int count, bool instant);
    void ShowHeartFly(Vec3 worldPos, Canvas* canvas);     // shows a heart that flies from the world to the row
    void Cleanup();

    void OnDisable() override;                            // ends the animations: they don't go on when it is enabled again
    void OnDestroy() override { Cleanup(); }
    void Describe(Fields& f);

private:
    struct HeartInstance {
        Ref<GameObject> iconObject;
        Ref<Image> image;
        Ref<HeartController> controller;                  // may be missing: then only colours change
        bool isActive = true;
        RoutineHandle coloring;
    };
    void SetHeartVisual(HeartInstance& heart, bool active);
    void AnimateHeartGain(HeartInstance& heart);
    void AnimateHeartLose(HeartInstance& heart);
    Routine Brighten(Ref<Image> image);
    Routine GlitchAndDim(Ref<Image> image, Ref<HeartController> controller);
    RectTransform* FlyTarget() const;

    Ref<GameObject> heartsContainer;
    Ref<Template> heartTemplate, heartFlyTemplate;
    Color activeColor, inactiveColor{0.15f, 0.15f, 0.15f, 1};
    float loseAnimDuration = 0.3f, gainAnimDuration = 0.2f;
    bool punchScaleOnGain = true;

    std::vector<HeartInstance> _hearts;
    int _currentHearts = 0;
};
