// For things that the player can stand on. Looked up on the collider under his feet and its parents.
#pragma once

class IPlayerController;

class IGroundListener {
public:
    virtual ~IGroundListener() = default;
    // The player has landed on this object or run onto it. The callback may call player.Throw.
    virtual void OnPlayerLanded(IPlayerController& player) = 0;
};
