#include "game/enemies/EnemyHoverBehavior.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"

static constexpr float Round = 2 * Pi;

void EnemyHoverBehavior::Update() {
    if (!_placed) {                                       // its position isn't final before the first Update
        _placed = true;
        _anchor = gameObject->LocalPosition();
        _phaseV = Random::Range(0.f, 1.f) * randomPhase * Round;
        _phaseH = Random::Range(0.f, 1.f) * randomPhase * Round;
    }
    float time = float(Time::time);
    gameObject->SetLocalPosition(_anchor + Vec3{horizontalAmplitude * std::sin(Round * horizontalFrequency * time + _phaseH),
                                                verticalAmplitude * std::sin(Round * verticalFrequency * time + _phaseV)});
}

void EnemyHoverBehavior::Describe(Fields& f) { FIELDS(verticalAmplitude, horizontalAmplitude, verticalFrequency, horizontalFrequency, randomPhase); }
COMPONENT(EnemyHoverBehavior)
