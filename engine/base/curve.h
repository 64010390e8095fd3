// Values over time that are authored as a few keys.
#pragma once
#include "engine/base/describe.h"

// A smooth curve through its keys; before the first and after the last key it stays level.
// Authored as [[time value] ...], [[time value slopeIn slopeOut] ...], linear or ease. Without slopes it runs smoothly.
class Curve {
public:
    struct Key { float time, value, in = 0, out = 0; };
    Curve() = default;
    explicit Curve(std::vector<Key> keys) : _keys(std::move(keys)) {}
    static Curve Linear(float t0 = 0, float v0 = 0, float t1 = 1, float v1 = 1);
    static Curve EaseInOut(float t0 = 0, float v0 = 0, float t1 = 1, float v1 = 1);   // it starts and ends level

    float Evaluate(float time) const;                     // 0 without keys
    bool Empty() const { return _keys.empty(); }
    const std::vector<Key>& Keys() const { return _keys; }
private:
    std::vector<Key> _keys;
};
const Kind* KindOf(Is<Curve>);

// Colours over time, authored as [[time #colour] ...].
class Gradient {
public:
    struct Key { float time; Color color; };
    Gradient() = default;
    explicit Gradient(std::vector<Key> keys) : _keys(std::move(keys)) {}
    Color Evaluate(float time) const;                     // white without keys
    bool Empty() const { return _keys.empty(); }
    const std::vector<Key>& Keys() const { return _keys; }
private:
    std::vector<Key> _keys;
};
const Kind* KindOf(Is<Gradient>);

float Noise(float x, float y);                            // a smooth landscape of values from 0 to 1, which is the same in every run
