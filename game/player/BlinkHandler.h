// Lets the character flash when it is hit, and blink while nothing can hurt it.
#pragma once
#include "game/player/IPlayerVfxHandler.h"
#include "game/player/SpineCharacterViewBase.h"

class BlinkHandler final : public IPlayerVfxHandler {
public:
    explicit BlinkHandler(const FlashEffectConfigSO* config) : _config(config) {}
    void Initialize(const PlayerVfxContext& context) override { _view = context.View; }
    void Cleanup() override { StopBlink(); }

    void PlayHitFlash() { if (_view) _view->Flash(_config.get()); }
    void StartBlink(float duration) {
        if (!_view) return;
        float alpha = _config ? Clamp01(_config->blinkAlpha) : 0.5f, interval = _config ? std::max(0.01f, _config->blinkInterval) : 0.2f;
        _view->StartAlphaBlink(std::max(0.01f, duration), alpha, interval);
    }
    void StopBlink() { if (_view) _view->StopAlphaBlinkImmediate(); }

private:
    Ref<const FlashEffectConfigSO> _config;
    Ref<ICharacterRuntimeView> _view;
};
