// Beside the buttons of the placeable items: the button that cancels the edit mode, in a ring that shows the time left. A player who
// has never placed anything sees a hand that shows how: after he has picked an item up, and before a wide hole without a platform. In the
// edit mode, it also shows him how to draw until he has done that, as most players place something else first.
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
    void OnPlaced(float length);
    bool IsTimeToPlace() const;
    void ShowTimeLeft(const EditModeManager& mode);
    void ShowHowToTap();
    void ShowHowToDraw(bool draws);

    Ref<Button> cancelButton;
    Ref<Image> timeRing;
    Color timeColor, lateColor;                           // lateColor is for the last `lateTime` seconds
    float lateTime = 3;
    Ref<SoundEventSO> tickSound;                          // the sound of each of the last `lateTime` seconds
    Ref<GameObject> tapHand;                              // it points at the first button
    Ref<RectTransform> drawHint, drawHand;                // drawHand moves along the hint
    Ref<Image> drawnLine;                                 // the line that drawHand draws
    float tapHandTime = 6;                                // seconds for which tapHand is shown after something was picked up
    float drawTime = 1.3f;                                // seconds that drawHand takes from one end to the other

    Subscriptions _heard;
    bool _hasPlaced = false, _hasDrawn = false;
    double _tapHandUntil = 0;                             // a time of the game's clock
    int _secondsLeft = 0;
};
