#include "game/achievements/AchievementNotices.h"
#include "engine/base/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/achievements/AchievementDatabaseSO.h"
#include "game/core/IRun.h"
#include "game/core/IconTags.h"
#include "game/core/RunResult.h"
#include "game/core/SoundEventSO.h"
#include "game/core/calls.h"
#include "game/economy/BaseRewardConfigSO.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"
#include "game/uifx/MatrixTransitionController.h"
#include <algorithm>

namespace {                                               // seconds of real time
constexpr float QuietAfterDefeat = 0.5f, QuietAfterLevel = 2;
constexpr float RestInRun = 10;                           // between two cards, as they lie over the top of the road
constexpr float TimeToNotice = 0.5f, TimePerWord = 0.35f, TimePerWordInRun = 0.5f;   // of a child. In a run, its eyes are on the road
constexpr float FadeIn = 0.2f, FadeOut = 0.25f;
constexpr float SmallScale = 0.85f;
}

static bool Sees(const char* screen) { return UIManager::Instance && UIManager::Instance->IsScreenActive(screen); }

// Menus other than the main one have buttons where the card would be, a hack has its panel, and a tip of the lesson may point there.
// A change of scene hides the card.
static bool HasRoom() {
    auto* cover = MatrixTransitionController::Instance.get();
    return (!Sees(ScreenNames::TopBar) || Sees(ScreenNames::MainMenu)) && !Sees(ScreenNames::Tutorial) && !Sees(ScreenNames::MicroGame)
        && !(cover && cover->IsActive());
}

static bool IsRunning() { return IRun::Current() && IRun::Current()->AllowsPlayerInput(); }

static float ReadingTime(const AchievementDefinitionSO& achievement) {
    const std::string text = Localize(achievement.nameKey) + " " + Localize(achievement.descriptionKey);
    return TimeToNotice + (IsRunning() ? TimePerWordInRun : TimePerWord) * float(std::ranges::count(text, ' ') + 2);   // the reward is one more
}

COMPONENT(AchievementNotices)
void AchievementNotices::Describe(Fields& f) { FIELDS(card, icon, nameText, goalText, rewardText, sound); }

void AchievementNotices::Awake() {
    Instance = this;
    IRun::OnResult.Add(this, &AchievementNotices::HearResult);
}

void AchievementNotices::HearResult(const RunResult& run) {
    if (run.end != RunEnd::Quit) _quietUntil = Time::realtime + (run.end == RunEnd::LevelComplete ? QuietAfterLevel : QuietAfterDefeat);
}

void AchievementNotices::Show(const AchievementDefinitionSO& achievement) {
    _waiting.push_back(&achievement);
    if (!_showing) _showing = StartRoutine(ShowAll());
}

Routine AchievementNotices::ShowAll() {
    co_await NextFrame();                                 // the result of a run may still be on its way here
    while (!_waiting.empty()) {
        while (Time::realtime < _quietUntil || (IsRunning() && Time::realtime < _restsUntil) || !HasRoom()) co_await NextFrame();
        Fill(*_waiting.front());
        card->gameObject->SetActive(true);
        PlaySfx(sound.get());
        Ref rect = RectTransform::Of(card->gameObject);
        StartRoutine(UIAnimator::AnimateFadeScale(card, rect, SmallScale, 1, 0, 1, FadeIn));
        const double begin = Time::realtime, end = begin + FadeIn + ReadingTime(*_waiting.front());
        while (Time::realtime < end && (HasRoom() || Time::realtime < begin + FadeIn)) co_await NextFrame();
        if (Time::realtime >= (begin + end) / 2) _waiting.pop_front();   // whoever saw less of it sees it again when there is room
        StartRoutine(UIAnimator::AnimateFadeScale(card, rect, 1, SmallScale, 1, 0, FadeOut));
        co_await RealSeconds{FadeOut};
        card->gameObject->SetActive(false);
        _restsUntil = Time::realtime + RestInRun;
    }
}

void AchievementNotices::Fill(const AchievementDefinitionSO& achievement) {
    icon->sprite = achievement.icon;
    nameText->key = achievement.nameKey;
    goalText->key = achievement.descriptionKey;
    rewardText->text = "";
    for (auto& reward : achievement.reward ? achievement.reward->EnumerateRewards(0) : std::vector<GrantedReward>()) {
        if (reward.kind == RewardKind::Coins) rewardText->text = "+" + IconTags::CoinWith(reward.amount, false);
        if (reward.kind == RewardKind::Gems) rewardText->text = "+" + IconTags::GemWith(reward.amount, false);
    }
}
