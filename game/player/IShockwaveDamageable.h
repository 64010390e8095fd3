#pragma once

// What the shockwave of the player's fast drop hits.
class IShockwaveDamageable {
public:
    virtual ~IShockwaveDamageable() = default;
    virtual void OnShockwaveHit() = 0;
};
