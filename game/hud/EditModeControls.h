// Beside the buttons of what can be placed: the way out of the edit mode, within a ring that says how long one may take. Who has
// never placed anything is shown how by a hand.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Button;
class EditModeManager;
class GameObject;
class Image;
class RectTransform;
class SoundEventSO;

class EditModeControls final : public Component {
public:
    void OnEnable() override;
    void Update() override;
    void OnDisable() override { _heard.Clear(); }
    void Describe(Fields& f);
private:
    void OnCancelClicked();
    void ShowTimeLeft(const EditModeManager& mode);
    void ShowHowToTap();
    void ShowHowToDraw(const EditModeManager& mode);

    Ref<Button> cancelButton;
    Ref<Image> timeRing;
    Color timeColor, lateColor;                           // in the last seconds the second one,
    float lateTime = 3;
    Ref<SoundEventSO> tickSound;                          // and a tick in each
    Ref<GameObject> tapHand;                              // on the first button
    Ref<RectTransform> drawHint, drawHand;                // the hand goes along it,
    Ref<Image> drawnLine;                                 // and leaves this behind
    float drawTime = 1.3f;                                // seconds from one end to the other

    Subscriptions _heard;
    bool _hasPlaced = false;
    int _secondsLeft = 0;
};
