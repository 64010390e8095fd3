// Unlocks a level for the player: a free one at once, any other one for its price, after he has said yes.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class LevelInfoSO;

class LevelUnlockService final : public Component {
public:
    void TryUnlock(int levelIndex, const LevelInfoSO* levelInfo);
    Event<int> OnLevelUnlocked;
    Event<int, const std::string&> OnUnlockFailed;        // passes the level and the reason: the player can't pay
private:
    void Buy(int levelIndex, const LevelInfoSO& level);
    void Refuse(int levelIndex, const LevelInfoSO& level);
};
