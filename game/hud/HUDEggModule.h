// How far the egg that the player has with him has come, this run included.
#pragma once
#include "engine/scene/component.h"

class GameObject;
class Image;
class Text;

class HUDEggModule final : public Component {
public:
    void Initialize();                                    // hides itself when there is no egg
    void Cleanup() { _active = false; }

    void Update() override;
    void Describe(Fields& f);

private:
    void Show();

    Ref<GameObject> barRoot;
    Ref<Image> fillImage, eggIcon;
    Ref<Text> progressText;
    float lerpSpeed = 8;                                  // per second: how fast the bar follows

    bool _active = false;
    float _baseProgress = 0, _requiredValue = 1;          // metres: of the runs before, and in all
    float _distance = 0;                                  // of this run
    float _displayedFill = 0;
    int _displayedMetres = -1;
};
