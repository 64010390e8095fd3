#include "tests/playtest/flashes.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr float FlashChange = 0.1f, NearWhite = 0.8f;     // of white's light. Changes among bright pictures do no harm
constexpr int Samples = 4;                                // in each direction of a part

float Luminance(const Picture& picture, int x, int y) {
    const Color c = picture.At(x, y);
    return 0.2126f * std::pow(c.r, 2.2f) + 0.7152f * std::pow(c.g, 2.2f) + 0.0722f * std::pow(c.b, 2.2f);
}
}

void FlashMeter::Part::Add(float brightness, double seconds) {
    low = std::min(low, brightness);
    high = std::max(high, brightness);
    const bool brighter = direction <= 0 && brightness - low >= FlashChange && low < NearWhite;
    const bool darker = direction >= 0 && high - brightness >= FlashChange && brightness < NearWhite;
    if (brighter || darker) {
        if (direction) turns.push_back(seconds);
        direction = brighter ? 1 : -1;
        low = high = brightness;
    }
    while (!turns.empty() && turns.front() <= seconds - 1) turns.pop_front();
}

void FlashMeter::Add(const Picture& picture, double seconds) {
    std::array<int, size_t(Columns * Rows)> flashes;
    for (int i = 0; i < Columns * Rows; i++) {
        float sum = 0;
        for (int s = 0; s < Samples * Samples; s++) {
            const int column = i % Columns * Samples + s % Samples, row = i / Columns * Samples + s / Samples;
            sum += Luminance(picture, (2 * column + 1) * picture.width / (2 * Columns * Samples), (2 * row + 1) * picture.height / (2 * Rows * Samples));
        }
        _parts[size_t(i)].Add(sum / (Samples * Samples), seconds);
        flashes[size_t(i)] = int(_parts[size_t(i)].turns.size() + 1) / 2;
    }
    const auto quarter = flashes.begin() + Columns * Rows / 4;
    std::ranges::nth_element(flashes, quarter, std::greater());
    if (*quarter <= _most) return;
    _most = *quarter;
    _mostAt = seconds;
}
