// Over the run while a tip is shown: its few words, and the hand that makes the move. Touches go through it.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"
#include "game/player/PlayerInputHandler.h"
#include "game/ui/UIScreen.h"

class Image;
class SoundEventSO;
class Text;

struct TutorialTipArgs {
    std::string text;                                     // a text or its key
    Ref<Template> gesturePrefab;
    float dimAlpha = -1;                                  // with a value below 0, the screen's own applies
};

class TutorialScreen final : public UIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnOpen(const ScreenArgs& args) override;         // `args` are TutorialTipArgs, or a text alone
    void OnHide(const ScreenArgs& args) override;
    void Update() override;
    void Describe(Fields& f);
private:
    void EnsureDimOverlay();
    void SetDim(float alpha);
    Routine FadeDimOverlay(float alpha);
    void OnGesture(const GestureEvent&);

    Ref<Text> instructionText;
    Ref<GameObject> prefabContainer;                      // the parent of the hand
    Ref<SoundEventSO> wrongSound;                         // it plays at any other gesture
    Ref<Image> dimOverlay;                                // without one, it is made
    float defaultDimAlpha = 0.6f, dimFadeDuration = 0.25f;   // real seconds

    Ref<GameObject> currentPrefabInstance;
    RoutineHandle _fade, _punch;
    Subscriptions _heard;
};
