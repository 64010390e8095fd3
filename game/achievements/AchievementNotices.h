// Announces reached achievements, one after the other.
#pragma once
#include "engine/scene/component.h"
#include <deque>

class AchievementDefinitionSO;
class CanvasGroup;
class Image;
class SoundEventSO;
class Text;
struct RunResult;

class AchievementNotices final : public Component {
public:
    static inline Ref<AchievementNotices> Instance;
    void Show(const AchievementDefinitionSO& achievement);

    void Awake() override;
    void Describe(Fields& f);
private:
    void HearResult(const RunResult& run);
    void Fill(const AchievementDefinitionSO& achievement);
    Routine ShowAll();

    Ref<CanvasGroup> card;
    Ref<Image> icon;
    Ref<Text> nameText, goalText, rewardText;
    Ref<SoundEventSO> sound;

    std::deque<Ref<const AchievementDefinitionSO>> _waiting;
    RoutineHandle _showing;
    // Times of the real clock. No card comes before the first one, as the end of a run has sounds and stars of its own, and none during play
    // before the second one.
    double _quietUntil = 0, _restsUntil = 0;
};
