// Beside the buttons of what can be placed: the way out of the edit mode, within a ring that says how long one may take. Who has
// never placed anything is shown how by a hand: when he has picked something up, and before a hole that asks for it.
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
    void OnPlaceableChanged(const std::string& id, int count, int change);
    bool IsTimeToPlace() const;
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
    float tapHandTime = 6;                                // seconds after something was picked up
    float drawTime = 1.3f;                                // seconds from one end to the other

    Subscriptions _heard;
    bool _hasPlaced = false;
    double _tapHandUntil = 0;                             // game time
    int _secondsLeft = 0;
};
