// Locks the moves that the tutorial hasn't taught yet: the character checks here before it moves. A tip stops time until the player
// makes the move it asks for; other input is ignored.
//
//     auto* lessons = ServiceLocator::Get<ITutorial>();
#pragma once
#include "engine/base/describe.h"

class TutorialTipSO;

// The move that a tip waits for, and that a lock holds back.
ENUM(TutorialDismissAction, Jump, Slide, Dash, AnyInput, DownDash);
ENUM(TutorialAbilityUnlock, None, DoubleJump);

class ITutorial {
public:
    virtual ~ITutorial() = default;
    virtual void TryShowTip(TutorialTipSO* tip) = 0;      // shows the tip, unless another one is shown
    virtual bool IsShowingTip() const = 0;
    virtual bool IsActionLocked(TutorialDismissAction action) const = 0;
    virtual bool IsActionBlockedByActiveTip(TutorialDismissAction action) const = 0;
    virtual bool IsAbilityLocked(TutorialAbilityUnlock ability) const = 0;
    bool Refuses(TutorialDismissAction action) const { return IsActionLocked(action) || IsActionBlockedByActiveTip(action); }
};
