#include "tests/playtest/frames.h"
#include "tests/playtest/values.h"
#include <cmath>
#include <iterator>
#include <sstream>

namespace {
constexpr double Slowest = 1, Fastest = 1000;             // frames a second
constexpr double BetweenHangs = 3;                        // seconds, on average
constexpr double ShortestHang = 0.25;                     // as a part of the longest
}

FrameTimes::FrameTimes(const std::string& text, int seed) : _dice(seed) {
    std::istringstream stream(text);
    const std::vector<std::string> words(std::istream_iterator<std::string>(stream), {});
    const auto number = [&](size_t i, double low, double high) {
        const double value = i < words.size() ? Evaluate({&words[i], 1}, {}).Number() : NAN;
        if (!(value >= low && value <= high)) throw StepFailed("expected: frames " + std::string(Usage));
        return value;
    };
    size_t i = 0;
    do _rates.push_back(number(i++, Slowest, Fastest)); while (i < words.size() && std::isdigit(words[i][0]));
    for (; i < words.size(); i += 2) {
        if (words[i] == "each") _each = number(i + 1, 0.1, 1000);
        else if (words[i] == "jitter") _jitter = number(i + 1, 0, 90) / 100;
        else if (words[i] == "hangs") _hangs = number(i + 1, 0, 10);
        else throw StepFailed("expected each, jitter or hangs, not '" + words[i] + "'");
    }
    _nextHang = BetweenHangs * _dice.Next();
}

double FrameTimes::Next() {
    const size_t turn = _each > 0 ? size_t(_now / _each) : _count++;
    double seconds = 1 / _rates[turn % _rates.size()];
    seconds *= 1 + _jitter * (2 * _dice.Next() - 1);
    if (_hangs > 0 && _now >= _nextHang) {
        seconds = std::max(seconds, _hangs * (ShortestHang + (1 - ShortestHang) * _dice.Next()));
        _nextHang = _now + BetweenHangs * (0.5 + _dice.Next());
    }
    _now += seconds;
    return seconds;
}
