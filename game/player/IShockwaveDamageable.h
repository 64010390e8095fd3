// What the shockwave of the player's fast drop hits.
#pragma once

class IShockwaveDamageable {
public:
    virtual ~IShockwaveDamageable() = default;
    virtual void OnShockwaveHit() = 0;
};
