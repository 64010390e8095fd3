// What the run cost so far: the lives, lost ones empty, and how far the player came. Everything appears on the reveal.
#pragma once
#include "engine/scene/object.h"

class Sprite;
class Text;

class ContinueStatsPanel final : public Component {
public:
    void SetData(int livesLost, int maxLives, int distanceReached, const std::string& distanceLabel, bool animate);
    void PlayDelayedReveal(float delay);                  // shows the values from SetData. `delay` is in real seconds
    void StopAnimations() { StopAllRoutines(); }
    void Describe(Fields& f);

private:
    void BuildLifeIcons(int livesLost, int maxLives);
    void PrepareLifeIcons();
    void ShowDistance(float part);
    Routine Reveal(float delay);
    Routine RevealLifeIcons();

    Ref<GameObject> livesIconsContainer;
    Ref<Template> liveIconTemplate;
    Ref<Sprite> lifeFullSprite, lifeEmptySprite;
    float lifeIconStagger = 0.045f;
    Ref<Text> distanceText, distanceLabelText;
    float distanceCountDuration = 0.45f;

    int _distance = 0;
};
