// The colours of the city's air and windows. They change while a run goes on, also from one level to the next.
#pragma once
#include "engine/scene/component.h"

class CityLight final : public Component {
public:
    struct Mood {
        Color horizon, lamps;
        void Describe(Fields& f);
    };
    std::vector<Mood> moods;                              // one after the other, and then from the beginning
    float moodsPerLevel = 3;

    void LateUpdate() override;
    void Describe(Fields& f);
};
