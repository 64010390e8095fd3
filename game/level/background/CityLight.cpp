#include "game/level/background/CityLight.h"
#include "engine/draw/material.h"
#include "game/core/IRun.h"

namespace { constexpr float ChangeFrom = 0.6f; }          // the part of a mood's length after which it fades to the next one

void CityLight::LateUpdate() {
    auto* run = IRun::Current();
    if (moods.empty()) return;
    float time = run ? float(run->Score) / moodLength : 0;
    const Mood &now = moods[size_t(time) % moods.size()], &next = moods[(size_t(time) + 1) % moods.size()];
    float change = InverseLerp(ChangeFrom, 1, time - std::floor(time));
    Shader::Global().SetColor("_Horizon", Lerp(now.horizon, next.horizon, change));
    Shader::Global().SetColor("_Lamp", Lerp(now.lamps, next.lamps, change));
}

COMPONENT(CityLight)
void CityLight::Describe(Fields& f) { FIELDS(moods, moodLength); }
void CityLight::Mood::Describe(Fields& f) { FIELDS(horizon, lamps); }
