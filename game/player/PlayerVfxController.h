// The effects around the character.
#pragma once
#include "engine/scene/component.h"
#include "game/player/FlashEffectConfigSO.h"
#include "game/player/ICharacterRuntimeView.h"

class PlayerVfxController : public Component {
public:
    void Initialize(ICharacterRuntimeView* view) { _view = view; }

    void SetDissolveAmount(float) {}                      // 0: whole, 1: gone
    void DissolveIn(float) {}                             // 0 or less: as long as usual

    void PlayHitFlash() { if (_view) _view->Flash(flashConfig.get()); }
    void StartInvincibilityBlink(float duration);
    void StopInvincibilityBlink() { if (_view) _view->StopAlphaBlinkImmediate(); }

    void Describe(Fields& f);
private:
    Ref<FlashEffectConfigSO> flashConfig;
    Ref<ICharacterRuntimeView> _view;
};
