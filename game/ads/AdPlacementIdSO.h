// Names one place in the game where an ad is offered.
#pragma once
#include "engine/scene/assets.h"

class AdPlacementIdSO final : public Asset {
public:
    std::string placementId;
    void Describe(Fields& f);
};
