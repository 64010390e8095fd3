// The colours of the city's air and windows. They change while a level goes on.
#pragma once
#include "engine/scene/component.h"

class CityLight final : public Component {
public:
    struct Mood {
        Color horizon, lamps;
        void Describe(Fields& f);
    };
    std::vector<Mood> moods;                              // the moods follow each other in this order, again and again
    float moodLength = 300;                               // units of road for each mood

    void LateUpdate() override;
    void Describe(Fields& f);
};
