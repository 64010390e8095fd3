// The end of a level with a treasure: the chest opens, its loot is collected, its card offered. See LevelEnding.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"

class GameplayManager;
class LevelEnding;
class OutroSequence;
class TreasureChest;

class TreasureEnding final : public Thing {
public:
    TreasureEnding(LevelEnding& level, GameplayManager& run) : _level(level), _run(run) {}
    void Begin(TreasureChest* chest);                     // from here on the chest's content is safe, even if the game is killed. nullptr: the chest in the scene
    Routine Open(Ref<OutroSequence> outro);               // opens the chest after this outro, and then completes the level
    bool HasBegun() const { return bool(_chest); }
    void Finish();
private:
    void SecureLoot();
    void CollectLoot();

    LevelEnding& _level;
    GameplayManager& _run;
    Ref<TreasureChest> _chest;                            // the chest while it is opened
    Subscriptions _heard;                                 // the chest's events
};
