// The way of a run in small, once it is over: the runner comes up to the place he reached, and before him stands what he has yet to
// reach. That is the gate or his record, and the place where his egg will hatch when it is nearer.
#pragma once
#include "engine/scene/object.h"

class Image;
class RectTransform;
class SpineCharacterViewUI;
class SpinePetViewUI;
struct RunResult;

class RunWay final : public Component {
public:
    void Show(const RunResult& run);                      // he stands at the start, with his pet or a ripe egg
    void GoTo(float part);                                // of what he has run
    void Arrive();                                        // he stops there: proud, or out of breath
    void Describe(Fields& f);
private:
    void ShowRunner();
    void ShowGoals(const RunResult& run);
    static void Place(const Ref<RectTransform>& mark, float x);

    // All of them are needed. What stands on the road is placed from its left end.
    Ref<RectTransform> road;
    Ref<RectTransform> runner, doneLine;                  // where he is, and the light behind him
    Ref<SpineCharacterViewUI> characterView;
    Ref<SpinePetViewUI> petView;
    Ref<RectTransform> gate, recordFlag;
    Ref<Image> eggIcon;
    Ref<GameObject> cheer;                                // round who is proud
    float goalGap = 190, flagReach = 75, eggReach = 150;  // units between the runner and each of them, at least

    float _end = 0;                                       // where he stops
    float _recordPlace = 0;                               // where the flag stood before this run
    bool _isProud = false, _rollsEgg = false;
    Ref<RectTransform> _nextGoal;
};
