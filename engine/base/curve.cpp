#include "engine/base/curve.h"
#include "engine/base/format.h"
#include <algorithm>
#include <array>
#include <numeric>
#include <random>

Curve Curve::Linear(float t0, float v0, float t1, float v1) {
    float slope = t1 == t0 ? 0 : (v1 - v0) / (t1 - t0);
    return Curve({{t0, v0, slope, slope}, {t1, v1, slope, slope}});
}
Curve Curve::EaseInOut(float t0, float v0, float t1, float v1) { return Curve({{t0, v0}, {t1, v1}}); }

float Curve::Evaluate(float time) const {
    if (_keys.empty()) return 0;
    if (!(time > _keys.front().time)) return _keys.front().value;   // also for NaN
    if (time >= _keys.back().time) return _keys.back().value;
    auto b = std::upper_bound(_keys.begin(), _keys.end(), time, [](float t, const Key& k) { return t < k.time; }), a = b - 1;
    float width = b->time - a->time, t = (time - a->time) / width, t2 = t * t, t3 = t2 * t;
    if (std::isinf(a->out) || std::isinf(b->in)) return a->value;              // a step
    return (2 * t3 - 3 * t2 + 1) * a->value + (t3 - 2 * t2 + t) * width * a->out + (-2 * t3 + 3 * t2) * b->value + (t3 - t2) * width * b->in;
}

// A key is [time value], [time value slope] or [time value slopeIn slopeOut]; an infinite slope makes a step.
static bool ParseKey(Curve::Key& key, const Data& d) {
    size_t count = d.items.size();
    if (d.kind != Data::List || count < 2 || count > 4) return false;
    float n[4] = {};
    for (size_t i = 0; i < count; i++) {
        const char* text = d.items[i].second.text.c_str();
        char* end;
        n[i] = std::strtof(text, &end);
        if (*end || end == text || std::isnan(n[i])) return false;
    }
    key = {n[0], n[1], n[2], count == 4 ? n[3] : n[2]};
    return true;
}

static bool ParseCurve(Curve& curve, const Data& d) {
    if (d.text == "linear") { curve = Curve::Linear(); return true; }
    if (d.text == "ease") { curve = Curve::EaseInOut(); return true; }
    if (d.text == "none") { curve = Curve(); return true; }
    if (d.kind != Data::List) return false;
    std::vector<Curve::Key> keys(d.items.size());
    bool slopes = false;
    for (size_t i = 0; i < keys.size(); i++) {
        const Data& item = d.items[i].second;
        if (!ParseKey(keys[i], item)) return false;
        slopes |= item.items.size() > 2;
    }
    std::stable_sort(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
    for (size_t i = 0; i < keys.size() && !slopes; i++) {
        auto &before = keys[i ? i - 1 : i], &after = keys[std::min(i + 1, keys.size() - 1)];
        keys[i].in = keys[i].out = after.time == before.time ? 0 : (after.value - before.value) / (after.time - before.time);
    }
    curve = Curve(std::move(keys));
    return true;
}

const Kind* KindOf(Is<Curve>) {
    static const Kind k = CustomKind<Curve>("a curve: [[time value] ...], linear or ease",
        [](Curve& c, const Data& d) { return ParseCurve(c, d); },
        [](const Curve& c) {
            std::string keys;
            for (auto& key : c.Keys()) keys += TextOf({key.time, key.value, key.in, key.out});
            return "[" + keys + "]";
        });
    return &k;
}

Color Gradient::Evaluate(float time) const {
    if (_keys.empty()) return {};
    if (!(time > _keys.front().time)) return _keys.front().color;   // also for NaN
    if (time >= _keys.back().time) return _keys.back().color;
    auto b = std::upper_bound(_keys.begin(), _keys.end(), time, [](float t, const Key& k) { return t < k.time; }), a = b - 1;
    return Lerp(a->color, b->color, (time - a->time) / (b->time - a->time));
}

const Kind* KindOf(Is<Gradient>) {
    static const Kind k = CustomKind<Gradient>("a gradient: [[time #colour] ...]",
        [](Gradient& gradient, const Data& d) {
            if (d.kind != Data::List) return false;
            std::vector<Gradient::Key> keys;
            for (auto& [_, item] : d.items) {
                if (item.kind != Data::List || item.items.size() != 2) return false;
                auto& key = keys.emplace_back();
                if (!item.items[0].second.Number(key.time) || !KindOf(Is<Color>())->parse(&key.color, item.items[1].second)) return false;
            }
            std::stable_sort(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
            gradient = Gradient(std::move(keys));
            return true;
        },
        [](const Gradient& g) {
            std::string keys;
            for (auto& [time, c] : g.Keys()) keys += Format("[{0} {1}]", time, TextOf({c.r, c.g, c.b, c.a}));
            return "[" + keys + "]";
        });
    return &k;
}

float Noise(float x, float y) {
    static const auto table = [] {
        std::array<uint8_t, 512> t;
        std::iota(t.begin(), t.begin() + 256, 0);
        std::mt19937 source(1);
        for (int i = 255; i > 0; i--) std::swap(t[size_t(i)], t[source() % uint32_t(i + 1)]);   // std::shuffle differs between libraries
        std::copy_n(t.begin(), 256, t.begin() + 256);
        return t;
    }();
    auto slope = [](int hash, float dx, float dy) {
        float u = hash & 1 ? -dx : dx, v = hash & 2 ? -dy : dy;
        return hash & 4 ? u + v : (hash & 8 ? u : v) * 1.41421356f;
    };
    float fx = std::floor(x), fy = std::floor(y);
    int X = int(int64_t(fx) & 255), Y = int(int64_t(fy) & 255);
    x -= fx; y -= fy;
    auto fade = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    auto corner = [&](int i, int j) { return slope(table[size_t(table[size_t((X + i) & 255)] + ((Y + j) & 255))], x - float(i), y - float(j)); };
    float n = Lerp(Lerp(corner(0, 0), corner(1, 0), fade(x)), Lerp(corner(0, 1), corner(1, 1), fade(x)), fade(y));
    return Clamp01(n / 2 + 0.5f);
}
