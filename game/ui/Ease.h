// How a tween runs from its start (0) to its end (1). Some overshoot on the way.
#pragma once
#include "engine/base/describe.h"
#include <functional>

using EasingFunction = std::function<float(float t)>;     // one of those in Ease, or the caller's own

namespace Animation {
ENUM(EasingType, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack, OutBack, InElastic, OutElastic, OutBounce)
}

struct Ease {
    static float Linear(float t);
    static float InQuad(float t);
    static float OutQuad(float t);
    static float InOutQuad(float t);
    static float InCubic(float t);
    static float OutCubic(float t);
    static float InOutCubic(float t);
    static float InBack(float t);
    static float OutBack(float t);
    static float InElastic(float t);
    static float OutElastic(float t);
    static float OutBounce(float t);

    static EasingFunction Of(Animation::EasingType type);  // OutQuad for what has no name
};
