// One thing to learn: the move, and how it is shown.
#pragma once
#include "engine/scene/assets.h"
#include "game/core/ITutorial.h"

class SoundEventSO;

class TutorialTipSO final : public Asset {
public:
    std::string tipId;
    std::string localizationKey;                          // of its text
    Ref<Template> gesturePrefab;                          // shows the move
    bool pauseGame = true;
    float dimAlpha = -1;                                  // how dark it gets behind the tip; below 0: as dark as usual
    TutorialDismissAction dismissAction = TutorialDismissAction::Jump;
    TutorialAbilityUnlock unlocksAbility = TutorialAbilityUnlock::None;   // once the tip is dismissed
    Ref<SoundEventSO> tipSound;

    const std::string& TipId() const { return tipId.empty() ? name : tipId; }
    void Describe(Fields& f);
};
