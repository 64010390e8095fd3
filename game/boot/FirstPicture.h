// Keeps the first frame fast: parts of the screen that take time to load are switched on in the frames after it, one by one. While
// the game waits for its services, the courier runs, and a tip appears.
#pragma once
#include "engine/scene/component.h"

class Image;
class LoadingScreenConfigSO;
class Text;

class FirstPicture final : public Component {
public:
    std::vector<Ref<GameObject>> later;
    Ref<GameObject> runner;
    Ref<Image> backgroundImage;                           // shows today's picture, as the loading screen will
    Ref<LoadingScreenConfigSO> backgrounds;
    Ref<Text> tipText;
    float readingTime = 0.2f;                             // seconds before a part is switched on, in which its pictures load in the background
    float fadeDuration = 0.3f;
    float patience = 1;                                   // seconds before the runner appears, and the tip

    void Awake() override;
    void Start() override;
    void Describe(Fields& f);
private:
    Routine ShowTheRest();
    Routine ShowRunner();
    void FadeIn(GameObject* part);
};
