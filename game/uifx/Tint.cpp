#include "game/uifx/Tint.h"

float HueOf(Color c) {
    const float high = std::max({c.r, c.g, c.b}), range = high - std::min({c.r, c.g, c.b});
    if (range <= 0) return 0;
    const float sixth = high == c.r ? (c.g - c.b) / range : high == c.g ? 2 + (c.b - c.r) / range : 4 + (c.r - c.g) / range;
    return sixth < 0 ? sixth / 6 + 1 : sixth / 6;
}

Color WithHue(Color c, float hue) {
    const float high = std::max({c.r, c.g, c.b}), low = std::min({c.r, c.g, c.b});
    auto channel = [&](float turn) {
        float at = (hue + turn - std::floor(hue + turn)) * 6;
        return Lerp(low, high, Clamp01(std::abs(at - 3) - 1));
    };
    return {channel(0), channel(2 / 3.f), channel(1 / 3.f), c.a};
}
