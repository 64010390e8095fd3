// The picture of one hack: a hand does what the player should do, on lamps that tell how far he is, along a way, or beside a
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
    void Show(const IMicroGame& game);                    // as it stands now
    void Press();                                         // the right touch has come
    bool HasDial() const { return bool(zone); }           // where it shows how the game stands
    void Describe(Fields& f);

private:
    void ShowDial(const IMicroGame& game);
    void ShowHand(const MicroGamePicture& picture, int next);

    Ref<GameObject> steps;                                // gets a lamp for each
    Ref<Template> lampTemplate;
    Ref<SkeletonGraphic> hand;
    Ref<RectTransform> way;                               // points to the right, and turns to where one should swipe
    bool aims = false;                                    // the hand goes from lamp to lamp
    Ref<GameObject> eye;                                  // only watch
    Ref<GameObject> button;                               // gives way under each touch
    Ref<RectTransform> zone, marker;                      // of the dial
    Ref<Image> charge;
    Color waitingColor;                                   // of the hand, before its moment
    std::vector<Ref<MicroGameLamp>> _lamps;
};
