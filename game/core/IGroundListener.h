// For whatever one can stand on. Looked for on the collider under the player's feet, and above it.
#pragma once

class IPlayerController;

class IGroundListener {
public:
    virtual ~IGroundListener() = default;
    // The player has come down on it, or has run onto it. It may be thrown from here at once.
    virtual void OnPlayerLanded(IPlayerController& player) = 0;
};
