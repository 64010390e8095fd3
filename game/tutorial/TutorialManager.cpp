#include "game/tutorial/TutorialManager.h"
#include "engine/scene/object.h"
#include "engine/storage/storage.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/EventBus.h"
#include "game/core/IRun.h"
#include "game/core/Note.h"
#include "game/core/RunResult.h"
#include "game/core/ServiceLocator.h"
#include "game/core/SoundEventSO.h"
#include "game/core/TimeManager.h"
#include "game/core/calls.h"
#include "game/level/TutorialTipSO.h"
#include "game/profile/PlayerManager.h"
#include "game/tutorial/TutorialLevelLauncher.h"
#include "game/tutorial/TutorialScreen.h"
#include "game/ui/ScreenNames.h"

using Action = TutorialDismissAction;

COMPONENT(TutorialManager)
void TutorialManager::Describe(Fields& f) { SHOW(_currentTip); }

void TutorialManager::Awake() {
    if (Instance && Instance != this) {
        Logger::LogWarning("[TutorialManager] Duplicate instance detected, destroying this instance.", Tags::Tutorial);
        return Destroy(gameObject);
    }
    Instance = this;
    ServiceLocator::Register<ITutorial>(this);
    Logger::LogInfo("[TutorialManager] Awake - Instance set.", Tags::Tutorial);
    if (TutorialLevelLauncher::IsTutorialRun) InitializeTutorialLocks();
}

void TutorialManager::OnEnable() {
    EventBus::Instance().Subscribe(_heard, this, &TutorialManager::OnGesture);
    _heard.Add(IRun::OnResult, this, &TutorialManager::OnRunEnded);
}

// ---- a tip ----

void TutorialManager::TryShowTip(TutorialTipSO* tip) {
    if (!tip || _currentTip) return;
    _currentTip = tip;
    Note(Tags::Tutorial, "[TutorialManager] Showing tip: {0}", tip->TipId());
    UnlockAction(tip->dismissAction);
    if (tip->pauseGame && TimeManager::Instance) TimeManager::Instance->PauseGame();
    PlaySfx(tip->tipSound.get());
    ShowScreen(ScreenNames::Tutorial, TutorialTipArgs{tip->localizationKey, tip->gesturePrefab, tip->dimAlpha});
}

static bool Asks(Action action, Vec2 swipe) {
    switch (action) {
        case Action::Jump: return swipe.y > 0;
        case Action::Slide: case Action::DownDash: return swipe.y < 0;
        case Action::Dash: return swipe.x > 0;
        case Action::AnyInput: return swipe.y != 0 || swipe.x > 0;
    }
    return false;
}

// Called after the character's handlers, which have already started the move.
void TutorialManager::OnGesture(const GestureEvent& gesture) {
    if (_currentTip && Asks(_currentTip->dismissAction, gesture.direction)) DismissCurrentTip();
}

void TutorialManager::DismissCurrentTip() {
    if (!_currentTip) return;
    Note(Tags::Tutorial, "[TutorialManager] Dismissing tip: {0}", _currentTip->TipId());
    TutorialLevelLauncher::Remember(_currentTip->TipId());
    UnlockAbility(_currentTip->unlocksAbility);
    const bool hasLearnedAll = _lockedActions.empty() && _lockedAbilities.empty();
    if (TutorialLevelLauncher::IsTutorialRun && hasLearnedAll) TutorialLevelLauncher::MarkTutorialCompleted();   // the rest of the road is only practice
    PutTipAway();
}

void TutorialManager::PutTipAway() {
    Ref<TutorialTipSO> tip = std::exchange(_currentTip, nullptr);
    if (!tip) return;
    if (tip->pauseGame && TimeManager::Instance) TimeManager::Instance->ResumeGame();
    HideScreen(ScreenNames::Tutorial);
}

void TutorialManager::OnRunEnded(const RunResult& result) {
    PutTipAway();
    if (!TutorialLevelLauncher::IsTutorialRun || !result.level.completed) return;
    AnalyticsManager::LogTutorialComplete(result.runTime);
    TutorialLevelLauncher::MarkTutorialCompleted();
}

bool TutorialManager::IsTutorialCompleted(const std::string& tutorialId) const {
    if (tutorialId.empty()) return false;
    auto* player = PlayerManager::Instance.get();
    return (player && player->IsTutorialCompleted(tutorialId)) || Preferences::GetInt(TutorialLevelLauncher::KeyOf(tutorialId)) == 1;
}

// ---- locked moves ----

// The same swipe slides on the ground and drops from the air.
bool TutorialManager::IsActionBlockedByActiveTip(Action action) const {
    auto swipe = [](Action a) { return a == Action::DownDash ? Action::Slide : a; };
    return _currentTip && _currentTip->dismissAction != Action::AnyInput && swipe(action) != swipe(_currentTip->dismissAction);
}

void TutorialManager::InitializeTutorialLocks() {
    _lockedActions = {Action::Jump, Action::Slide, Action::Dash, Action::DownDash};
    _lockedAbilities = {TutorialAbilityUnlock::DoubleJump};
    Logger::LogInfo("[TutorialManager] Tutorial locks activated (actions: Jump, Slide, Dash, DownDash | abilities: DoubleJump).", Tags::Tutorial);
}

void TutorialManager::ClearTutorialLocks() {
    _lockedActions.clear();
    _lockedAbilities.clear();
    Logger::LogInfo("[TutorialManager] Tutorial locks cleared.", Tags::Tutorial);
}

void TutorialManager::UnlockAction(Action action) {
    if (action == Action::AnyInput) _lockedActions.clear();
    else if (!_lockedActions.erase(action)) return;
    Note(Tags::Tutorial, "[TutorialManager] Unlocked action: {0}", EnumName(action));
}

void TutorialManager::UnlockAbility(TutorialAbilityUnlock ability) {
    if (_lockedAbilities.erase(ability)) Note(Tags::Tutorial, "[TutorialManager] Unlocked ability: {0}", EnumName(ability));
}
