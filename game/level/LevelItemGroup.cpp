#include "game/core/LevelItemBase.h"

// Several things that are placed together as one, like a drone with the points that it flies between.
class LevelItemGroup final : public LevelItemBase {
public:
    void Describe(Fields&) {}
};
COMPONENT(LevelItemGroup)
