// The player's character behind the main menu. It idles on its roof, and whoever begins a run sees it jump off.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class SkeletonRenderer;
class SpineCharacterViewWorld;
namespace PlayerEvents { struct PlayerCharacterChangedEvent; struct PlayerSkinChangedEvent; }

class MenuCourier final : public Component {
public:
    static inline Ref<MenuCourier> Instance;              // none outside the main menu's scene
    void JumpOff(std::function<void()> onGone);           // calls back once, when it has fallen out of sight
    void ShowRoof(bool shown);                            // it stands on; off for screens that show the character themselves

    void Awake() override;
    void OnEnable() override { Appear(); }
    void Describe(Fields& f);
private:
    void Appear();
    void OnCharacterChanged(const PlayerEvents::PlayerCharacterChangedEvent&) { Appear(); }
    void OnSkinChanged(const PlayerEvents::PlayerSkinChangedEvent&) { Appear(); }
    Routine Blow();
    Routine RunAndJump();

    Ref<Template> characterView;
    float runUp = 1;                                      // units to the edge of the roof
    float speed = 8, jumpSpeed = 8.5f, gravity = 32;      // units per second, and per second squared
    float wind = 5;                                       // from ahead, in gusts

    Ref<SpineCharacterViewWorld> _view;
    std::function<void()> _onGone;
    Subscriptions _heard;
};
