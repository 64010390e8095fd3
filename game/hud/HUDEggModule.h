// The progress of the egg that the player carries, including this run. When it is ready to hatch, it shakes.
#pragma once
#include "engine/scene/component.h"

class GameObject;
class Image;
class SoundEventSO;
class Text;

class HUDEggModule final : public Component {
public:
    void Initialize();                                    // hides itself when there is no egg
    void Cleanup() { _active = false; }

    void Update() override;
    void Describe(Fields& f);

private:
    void Show();
    void ShowReady();

    Ref<GameObject> barRoot;
    Ref<Image> fillImage, eggIcon;
    Ref<Text> progressText;
    Ref<GameObject> readyGlow;                            // behind an egg that is about to hatch
    Ref<SoundEventSO> readySfx;
    float shakeAngle = 14, shakesPerSecond = 4;           // of the ready egg; degrees to each side
    float lerpSpeed = 8;                                  // speed at which the bar follows, per second

    bool _active = false;
    float _baseProgress = 0, _requiredValue = 1;          // metres: from earlier runs; needed in total
    float _distance = 0;                                  // metres of this run
    float _displayedFill = 0;
    int _displayedMetres = -1;
    bool _isReady = false;
};
