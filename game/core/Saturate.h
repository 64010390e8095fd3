// Addition that stops at the largest number instead of overflowing.
#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

constexpr int SaturatingAdd(int a, int b) {
    using Range = std::numeric_limits<int>;
    return int(std::clamp<int64_t>(int64_t(a) + b, Range::min(), Range::max()));
}
