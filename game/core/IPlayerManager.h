// What the folders below the player's profile can use of it. See PlayerManager.
#pragma once

class IPlayerManager {
public:
    virtual ~IPlayerManager() = default;
    virtual void SavePlayerData() = 0;
};
