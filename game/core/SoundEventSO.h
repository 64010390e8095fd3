// One sound effect and how it is played.
#pragma once
#include "engine/scene/assets.h"

class SoundEventSO : public Asset {
public:
    std::string id;
    float defaultVolume = 1;
    float defaultPitch = 1;
    void Describe(Fields& f);
};
