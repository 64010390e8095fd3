// What the player keeps if he revives: coins, experience and progress, counted up one after the other.
#pragma once
#include "engine/scene/component.h"

class Text;

class ContinueRewardsPanel final : public Component {
public:
    void SetData(const std::string& title, int coinsEarned, int xpEarned, int progressMeters, bool animate);
    void PlayDelayedReveal(float delay);                  // shows the values from SetData. `delay` is in real seconds
    void StopAnimations() { StopAllRoutines(); }
    void Describe(Fields& f);

private:
    struct Row { Ref<Text> ContinueRewardsPanel::* text; const char* format; };
    static const Row Rows[3];
    void ShowRow(int row, float part);
    Routine Reveal(float delay);

    Ref<Text> titleText, coinsValueText, xpValueText, progressValueText;
    float countDuration = 0.45f, rowStagger = 0.08f;

    int _values[3] = {};                                  // the numbers of the three rows
};
