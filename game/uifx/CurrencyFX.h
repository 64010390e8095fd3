// Shows that coins were won: they fly from where they come from to the coin counter. It never touches a wallet itself.
//
//     CurrencyFX::PlayCoins(RectTransform::Of(button->gameObject), CurrencyFX::ResolveCoinsTarget(), 50);
//
// To credit the coins only when they arrive, pass `onComplete`. It is called exactly once: on their arrival, at once when nothing can
// be shown, and early when the flight is settled or its object is deactivated.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include <functional>

class Camera;
class Canvas;
class CurrencyRewardSequence;
class CurrencyRewardSequenceConfigSO;
class RectTransform;
class Sprite;

class CurrencyFX final : public Component {
public:
    static inline Ref<CurrencyFX> Instance;
    static CurrencyFX* EnsureInstance();

    static void PlayCoins(RectTransform* source, RectTransform* target, int amount, Sprite* spriteOverride = nullptr,
                          CurrencyRewardSequenceConfigSO* configOverride = nullptr, std::function<void()> onComplete = {});
    static void PlayCoinsFromWorld(Vec3 worldPos, int amount, Sprite* spriteOverride = nullptr,
                                   CurrencyRewardSequenceConfigSO* configOverride = nullptr, Camera* worldCameraOverride = nullptr,
                                   std::function<void()> onComplete = {});
    static RectTransform* ResolveCoinsTarget();           // may be nullptr

    // Ends all flights early and calls their `onComplete`: needed before coins are counted, and before their value changes.
    static void SettleAll();

    Ref<Sprite> coinSpriteOverride;                       // it is used when the caller passes no sprite
    Ref<CurrencyRewardSequenceConfigSO> rewardConfig;

    void Awake() override;
    void OnDestroy() override { if (Instance == this) SettleAll(); }
    void Describe(Fields& f);
private:
    void Fly(Vec2 sourceOnScreen, RectTransform* target, int amount, Sprite* sprite, CurrencyRewardSequenceConfigSO* config, std::function<void()> onComplete);
    CurrencyRewardSequence* IdleFlight(Canvas& canvas);
    EventToken _sceneChange, _worthChange;
    std::vector<Ref<CurrencyRewardSequence>> _flights;    // they are used again when they have ended
};
