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
    Ref<GameObject> readyGlow;                            // it shines behind an egg that is about to hatch
    Ref<SoundEventSO> readySfx;
    float shakeAngle = 14, shakesPerSecond = 4;           // how an egg that is about to hatch shakes: degrees to each side, and shakes per second
    bool smooth = true;                                   // false: the bar jumps to a new value
    float lerpSpeed = 8;                                  // how fast the bar follows, per second

    bool _active = false;
    float _baseProgress = 0, _requiredValue = 1;          // the metres of earlier runs, and those that it takes in total
    float _distance = 0;                                  // the metres of this run
    float _displayedFill = 0;
    int _displayedMetres = -1;
    bool _isReady = false;
};
