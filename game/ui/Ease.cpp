#include "game/ui/Ease.h"

static constexpr float Back = 1.70158f, BackRest = 2.70158f;
static constexpr float ElasticTurn = 2.0943952f;          // a third of a full turn

float Ease::Linear(float t) { return t; }
float Ease::InQuad(float t) { return t * t; }
float Ease::OutQuad(float t) { return (2 - t) * t; }
float Ease::InOutQuad(float t) { return t < 0.5f ? (t + t) * t : (4 - (t + t)) * t - 1; }
float Ease::InCubic(float t) { return t * t * t; }
float Ease::OutCubic(float t) { float u = t - 1; return u * u * u + 1; }
float Ease::InOutCubic(float t) {
    if (t < 0.5f) return 4 * t * t * t;
    float a = 2 * t - 2;
    return (t - 1) * a * a + 1;
}
float Ease::InBack(float t) { return t * t * (BackRest * t - Back); }
float Ease::OutBack(float t) { float u = t - 1; return u * u * (BackRest * u + Back) + 1; }
float Ease::InElastic(float t) {
    if (t == 0 || t == 1) return t;
    return -std::exp2(10 * t - 10) * std::sin((10 * t - 10.75f) * ElasticTurn);
}
float Ease::OutElastic(float t) {
    if (t == 0 || t == 1) return t;
    return std::exp2(-10 * t) * std::sin((10 * t - 0.75f) * ElasticTurn) + 1;
}
float Ease::OutBounce(float t) {                          // four arches, each lower than the last
    constexpr float Steep = 7.5625f;
    auto arch = [&](float middle, float top) { float u = t - middle; return Steep * u * u + top; };
    if (t < 0.36363637f) return Steep * t * t;
    if (t < 0.72727275f) return arch(0.54545456f, 0.75f);
    if (t < 0.90909094f) return arch(0.8181818f, 0.9375f);
    return arch(0.95454544f, 0.984375f);
}

EasingFunction Ease::Of(Animation::EasingType type) {
    static constexpr decltype(&Linear) All[] = {Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack, OutBack, InElastic, OutElastic, OutBounce};
    return unsigned(type) < std::size(All) ? All[unsigned(type)] : OutQuad;
}
