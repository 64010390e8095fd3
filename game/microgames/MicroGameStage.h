// The picture of one hack: a hand demonstrates the gesture, on lamps that show the progress, along an arrow, or beside a
// dial. Each hack has its own in assets/ui/microgame.txt, and leaves out what it doesn't need.
#pragma once
#include "game/microgames/IMicroGame.h"

class Image;
class MicroGameLamp;
class RectTransform;
class SkeletonGraphic;

class MicroGameStage final : public Component {
public:
    void Begin(const IMicroGame& game);
    void Show(const IMicroGame& game);                    // shows the game as it stands now
    void Press();                                         // animates a correct touch
    bool HasDial() const { return bool(zone); }           // a dial that shows the game's progress
    void Describe(Fields& f);

private:
    void ShowDial(const IMicroGame& game);
    void ShowHand(const MicroGamePicture& picture, int next);

    Ref<GameObject> steps;                                // parent of one lamp per step
    Ref<Template> lampTemplate;
    Ref<SkeletonGraphic> hand;
    Ref<RectTransform> way;                               // an arrow that is drawn pointing to the right, and turned in the direction of the swipe
    bool aims = false;                                    // when on, the hand goes from lamp to lamp
    Ref<GameObject> eye;                                  // shown while the player should only watch
    Ref<GameObject> button;                               // pressed in at each touch
    Ref<RectTransform> zone, marker;                      // both belong to the dial
    Ref<Image> charge;
    Color waitingColor;                                   // the colour of the hand before its moment
    std::vector<Ref<MicroGameLamp>> _lamps;
};
