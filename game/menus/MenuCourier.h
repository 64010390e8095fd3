// The player's character behind the main menu, with his pet or the egg he carries. They idle on their roof, and jump off it when a
// run begins.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/assets.h"

class PetView;
class SkeletonRenderer;
class SpineCharacterViewWorld;
namespace PlayerEvents { struct PlayerCharacterChangedEvent; struct PlayerSkinChangedEvent; struct PlayerPetChangedEvent; struct PlayerEggSelectionChangedEvent; }

class MenuCourier final : public Component {
public:
    static inline Ref<MenuCourier> Instance;              // empty outside the main menu's scene
    void JumpOff(std::function<void()> onGone);           // calls back once, when the character has fallen out of sight
    void ShowRoof(bool shown);                            // the roof glides in. It is hidden on screens that show the character themselves

    void Awake() override;
    void OnEnable() override { Appear(); }
    void Describe(Fields& f);
private:
    void Appear();
    void OnCharacterChanged(const PlayerEvents::PlayerCharacterChangedEvent&) { Appear(); }
    void OnSkinChanged(const PlayerEvents::PlayerSkinChangedEvent&) { Appear(); }
    void OnPetChanged(const PlayerEvents::PlayerPetChangedEvent&) { Appear(); }
    void OnEggChanged(const PlayerEvents::PlayerEggSelectionChangedEvent&) { Appear(); }
    void BringCompanion();
    Routine Blow();
    Routine GlideIn();
    bool IsSeen() const;                                  // true until the character is below the edge of the screen
    Routine RunAndJump();

    Ref<Template> characterView;
    Vec3 companionPlace{-1.3f, 0, -0.02f};                // the offset from the character's feet. It stands in front of his scarf
    float runUp = 1;                                      // units to the edge of the roof
    float speed = 8, jumpSpeed = 8.5f, gravity = 32;      // units per second, and per second squared
    float wind = 5;                                       // the wind comes from ahead, in gusts

    Vec3 _roofPlace;
    RoutineHandle _blowing;
    Ref<SpineCharacterViewWorld> _view;
    Ref<GameObject> _companion;
    Ref<PetView> _pet;                                    // at most one of these two exists
    Ref<SkeletonRenderer> _egg;
    std::function<void()> _onGone;
    Subscriptions _heard;
};
