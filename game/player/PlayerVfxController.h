// The effects around the character. Each kind has a handler that subscribes to the player's events; effects that other code can
// start are here.
#pragma once
#include "game/player/IPlayerVfxHandler.h"

class BlinkHandler;
class DashVfxConfigSO;
class DissolveConfigSO;
class DissolveHandler;
class FlashEffectConfigSO;
class ImpactVfxConfigSO;
class MagnetVfxHandler;
class MagnetWaveConfigSO;
class PlayerGhostTrail;
class ShieldVfxConfigSO;
class ShieldVfxHandler;

class PlayerVfxController : public Component {
public:
    void Initialize(IPlayerController& owner, ICharacterRuntimeView* characterView);   // a second call for the same owner does nothing

    void SetDissolveAmount(float amount);                 // 0: fully visible, 1: gone
    void DissolveIn(float duration = 0);                  // 0 or less: as long as usual
    void DissolveOut(float duration = 0);

    bool IsDissolveReady() const;
    GameObject* GetDissolveOriginTransform() const;       // the object that dissolves, or this one
    void SetMagnetActive(bool active);                    // shows the magnet's waves, also without a magnet
    void PlayHitFlash();
    void StartInvincibilityBlink(float duration);
    void StopInvincibilityBlink();
    void ShowBubble(bool shown);                          // shows the shield's bubble, also without a shield

    void Awake() override;
    void Update() override;
    void OnDestroy() override { CleanupHandlers(); }
    void Describe(Fields& f);

private:
    void CleanupHandlers();
    template <class Handler, class... Config> Ref<Handler> Add(Config... config);

    Ref<DashVfxConfigSO> dashConfig;                      // without its settings, an effect isn't shown or uses defaults
    Ref<DissolveConfigSO> dissolveConfig;
    Ref<ShieldVfxConfigSO> shieldConfig;
    Ref<FlashEffectConfigSO> flashConfig;
    Ref<ImpactVfxConfigSO> impactConfig;
    Ref<MagnetWaveConfigSO> magnetConfig;
    Ref<PlayerGhostTrail> ghostTrail;                     // none: the first one among its children
    Ref<GameObject> vfxParent;                            // it is the parent of all effects. Without it, this object is
    Ref<GameObject> groundCheck;                          // a point at the feet, for impacts
    bool useDissolve = true;

    std::vector<std::unique_ptr<IPlayerVfxHandler>> _handlers;
    Ref<DissolveHandler> _dissolve;                       // one of _handlers, like the next
    Ref<BlinkHandler> _blink;
    Ref<ShieldVfxHandler> _shield;
    Ref<MagnetVfxHandler> _magnet;
    Ref<IPlayerController> _owner;
};
