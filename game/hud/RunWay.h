// A small picture of the finished run: the runner runs to the place that he reached, and ahead of him stands the next goal. That is
// the gate or his record, or the place where his egg will hatch if that is nearer.
#pragma once
#include "engine/scene/object.h"

class Image;
class RectTransform;
class SoundEventSO;
class SpineCharacterViewUI;
class SpinePetViewUI;
struct NextGoal;
struct RunResult;

class RunWay final : public Component {
public:
    void Show(const RunResult& run, const NextGoal& goal);                      // puts the runner at the start, with his pet or an egg that is ready to hatch
    void GoTo(float part);                                // moves the runner to this part of his distance
    void Arrive();                                        // stops the runner at the end, celebrating or out of breath
    void Describe(Fields& f);
private:
    void ShowRunner();
    void ShowGoals(const RunResult& run, const NextGoal& goal);
    static void Place(const Ref<RectTransform>& mark, float x);

    // All of these are required. Positions on the road are measured from its left end.
    Ref<RectTransform> road;
    Ref<RectTransform> runner, doneLine;                  // doneLine is the light on the road behind the runner
    Ref<SpineCharacterViewUI> characterView;
    Ref<SpinePetViewUI> petView;
    Ref<RectTransform> gate, recordFlag;
    Ref<Image> eggIcon;
    Ref<GameObject> cheer;                                // it appears around the runner when he celebrates
    Ref<SoundEventSO> cheerSound;
    float goalGap = 190, flagReach = 75, eggReach = 150;  // least distance between the runner and each of them

    float _end = 0;                                       // the place where the runner stops
    float _recordPlace = 0;                               // where the flag for the record stood before this run
    bool _isProud = false, _rollsEgg = false;
    Ref<RectTransform> _nextGoal;
};
