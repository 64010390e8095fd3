// The effects around the character.
#pragma once
#include "engine/scene/component.h"
#include "game/player/ICharacterRuntimeView.h"

class PlayerVfxController : public Component {
public:
    void Initialize(ICharacterRuntimeView* view) { _view = view; }

    void SetDissolveAmount(float) {}                      // 0: whole, 1: gone
    void DissolveIn(float) {}                             // 0 or less: as long as usual

    void PlayHitFlash() { if (_view) _view->Flash(); }
    void StartInvincibilityBlink(float duration);
    void StopInvincibilityBlink() { if (_view) _view->StopAlphaBlinkImmediate(); }

    void Describe(Fields& f);
private:
    float blinkAlpha = 0.5f, blinkInterval = 0.2f;
    Ref<ICharacterRuntimeView> _view;
};
