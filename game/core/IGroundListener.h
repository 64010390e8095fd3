// For things that the player can stand on. All on the collider under his feet and on its parents are told: a deck may be icy, and fall.
#pragma once

class IPlayerController;

class IGroundListener {
public:
    virtual ~IGroundListener() = default;
    // The player has landed on this object or run onto it. The callback may call player.Throw.
    virtual void OnPlayerLanded(IPlayerController& player) = 0;
};
