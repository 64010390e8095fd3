// A tip of the tutorial: the move to learn, and how it is shown.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/ITutorial.h"

class SoundEventSO;

class TutorialTipSO final : public Asset {
public:
    std::string tipId;
    std::string localizationKey;                          // the key of its text
    Ref<Template> gesturePrefab;                          // it shows the move
    bool pauseGame = true;
    float dimAlpha = -1;                                  // how much the game behind the tip is darkened; below 0: the default
    TutorialDismissAction dismissAction = TutorialDismissAction::Jump;
    TutorialAbilityUnlock unlocksAbility = TutorialAbilityUnlock::None;   // the ability is unlocked when the tip is dismissed
    Ref<SoundEventSO> tipSound;

    const std::string& TipId() const { return tipId.empty() ? name : tipId; }
    void Describe(Fields& f);
};
