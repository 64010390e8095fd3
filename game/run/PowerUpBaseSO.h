// An effect that the player picks up in the level.
#pragma once
#include "engine/draw/sprite.h"

class GameplayManager;

class PowerUpBaseSO : public Asset {
public:
    std::string powerUpName;
    Ref<Sprite> icon;

    virtual bool IsInstant() const { return false; }
    virtual void Activate(GameplayManager& run) = 0;
    virtual void Deactivate(GameplayManager&) {}
    void Describe(Fields& f) { FIELDS(powerUpName, icon); }
};
