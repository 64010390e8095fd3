// Lets the first picture come at once: what takes time to load joins it in the next frames, one part after the other.
#pragma once
#include "engine/scene/component.h"

class Image;
class LoadingScreenConfigSO;

class FirstPicture final : public Component {
public:
    std::vector<Ref<GameObject>> later;
    Ref<Image> backgroundImage;                           // shows today's picture, as the loading screen will
    Ref<LoadingScreenConfigSO> backgrounds;
    float readingTime = 0.2f;                             // seconds in which their pictures are read beside the game
    float fadeDuration = 0.3f;

    void Awake() override;
    void Start() override;
    void Describe(Fields& f);
private:
    Routine ShowTheRest();
};
