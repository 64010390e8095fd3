// The shield, the magnet and the auto mode: what power-ups switch on and off on the character.
#pragma once
#include "game/player/PlayerStateContext.h"
#include <array>

class PlayerPowerUpHandler {
public:
    explicit PlayerPowerUpHandler(PlayerStateContext& context) : _context(context) {}
    void Cleanup();                                       // releases what the magnet pulls

    void OnUpdate(float deltaTime);

    void EnableShield(bool enabled, float duration);
    bool IsShieldEnabled() const { return _shieldEnabled && _shieldTimer > 0; }

    void EnableMagnet(bool enabled);
    bool IsMagnetEnabled() const { return _magnetEnabled; }
    void ApplyMagnetSettings(float radius, float force, LayerMask layers, float yOffset);
    float GetMagnetRadius() const { return _magnetRadius; }
    float GetMagnetYOffset() const { return _magnetYOffset; }
    static inline Event<> OnGlobalMagnetDisabled;         // raised so that objects that fly towards a player stop

    void EnableAutoMode(bool enabled) { _autoModeEnabled = enabled; }
    bool IsAutoModeEnabled() const { return _autoModeEnabled; }

private:
    void PullWithMagnet(float deltaTime);
    void RunDownShield(float deltaTime);

    PlayerStateContext& _context;
    bool _shieldEnabled = false, _magnetEnabled = false, _autoModeEnabled = false;
    float _shieldTimer = 0;
    bool _shieldWarns = false;                            // the player blinks, as it ends soon
    float _magnetRadius = 0, _magnetForce = 0, _magnetYOffset = 0;
    LayerMask _magnetLayerMask;
    std::array<Ref<Collider>, 32> _magnetHits;
    Ref<GameObject> _magnetTarget;                        // the object to which the pulled ones fly
};
