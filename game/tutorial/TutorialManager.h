// Shows the tips along the road: time stops, a hand shows the move, and time goes on when the player has made it. In the first run
// it also locks every move until its tip appears.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/ITutorial.h"
#include "game/player/PlayerInputHandler.h"
#include <set>

struct RunResult;

class TutorialManager final : public Component, public ITutorial {
public:
    static inline Ref<TutorialManager> Instance;

    // ---- tips ----
    void TryShowTip(TutorialTipSO* tip) override;
    void DismissCurrentTip();
    TutorialTipSO* CurrentTip() const { return _currentTip.get(); }
    bool IsShowingTip() const override { return bool(_currentTip); }
    bool IsTutorialCompleted(const std::string& tutorialId) const;   // `tutorialId` is a tip or the whole level, in any run

    // ---- locked moves ----
    bool IsActionLocked(TutorialDismissAction action) const override { return _lockedActions.contains(action); }
    bool IsActionBlockedByActiveTip(TutorialDismissAction action) const override;
    bool IsAbilityLocked(TutorialAbilityUnlock ability) const override { return _lockedAbilities.contains(ability); }
    void InitializeTutorialLocks();
    void ClearTutorialLocks();
    void UnlockAction(TutorialDismissAction action);      // AnyInput unlocks all actions
    void UnlockAbility(TutorialAbilityUnlock ability);

    void Awake() override;
    void OnEnable() override;
    void OnDestroy() override { PutTipAway(); }
    void Describe(Fields& f);

private:
    void OnGesture(const GestureEvent& gesture);
    void OnRunEnded(const RunResult& result);
    void PutTipAway();                                    // removes the tip, completed or not

    Ref<TutorialTipSO> _currentTip;
    std::set<TutorialDismissAction> _lockedActions;
    std::set<TutorialAbilityUnlock> _lockedAbilities;
    Subscriptions _heard;
};
