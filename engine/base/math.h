// Vectors, rotations, colours, boxes and transforms.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

constexpr float Pi = 3.14159265358979f, DegToRad = Pi / 180, RadToDeg = 180 / Pi;
constexpr float Infinity = std::numeric_limits<float>::infinity();

struct Vec2 {
    float x = 0, y = 0;
    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}
    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec2&) const = default;
};
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Length(Vec2 v) { return std::sqrt(Dot(v, v)); }
inline Vec2 Normalized(Vec2 v) { float l = Length(v); return l > 1e-5f ? v / l : Vec2{}; }
inline float AngleOf(Vec2 way) { return std::atan2(way.y, way.x) * RadToDeg; }   // 0 points right; counter-clockwise
inline Vec2 DirectionAt(float degrees) { return {std::cos(degrees * DegToRad), std::sin(degrees * DegToRad)}; }

struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vec2 xy() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec3&) const = default;
};
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Length(Vec3 v) { return std::sqrt(Dot(v, v)); }
inline Vec3 Normalized(Vec3 v) { float l = Length(v); return l > 1e-5f ? v / l : Vec3{}; }
inline Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
    float distance = Length(to - from);
    return distance <= step ? to : from + (to - from) * (step / distance);
}

constexpr float Clamp(float v, float low, float high) { return v < low ? low : v > high ? high : v; }
constexpr int Clamp(int v, int low, int high) { return v < low ? low : v > high ? high : v; }
constexpr float Clamp01(float v) { return Clamp(v, 0.f, 1.f); }
template <class T> constexpr T Lerp(const T& a, const T& b, float t) { return a + (b - a) * t; }
constexpr float InverseLerp(float a, float b, float v) { return a == b ? 0 : Clamp01((v - a) / (b - a)); }
constexpr float SmoothStep(float part) { return part * part * (3 - 2 * part); }   // begins and ends gently
constexpr float MoveTowards(float from, float to, float step) { return std::abs(to - from) <= step ? to : from + (to > from ? step : -step); }

// Rises from 0 to `length`, falls back, and so on.
inline float PingPong(float t, float length) { return length - std::abs(std::fmod(std::abs(t), 2 * length) - length); }

// Close enough to count as the same number.
inline bool Approximately(float a, float b) {
    return std::abs(a - b) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// To the nearest whole number, halves to the even one. NaN gives 0; what doesn't fit is clamped.
inline int RoundHalfEven(double v) {
    if (std::isnan(v)) return 0;
    v = std::nearbyint(v);
    if (v >= 2147483647.) return 2147483647;
    if (v <= -2147483648.) return -2147483647 - 1;
    return int(v);
}

// Eases a value towards a target like a critically damped spring. `velocity` belongs to the caller and is kept between calls.
inline float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime) {
    if (deltaTime <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    float omega = 2 / smoothTime, x = omega * deltaTime;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float maxChange = maxSpeed * smoothTime, goal = target;
    float change = Clamp(current - target, -maxChange, maxChange);
    target = current - change;
    float temp = (velocity + omega * change) * deltaTime;
    velocity = (velocity - omega * temp) * decay;
    float result = target + (change + temp) * decay;
    if ((goal - current > 0) == (result > goal)) { result = goal; velocity = 0; }
    return result;
}

struct Quat {
    float x = 0, y = 0, z = 0, w = 1;
    constexpr Quat operator*(const Quat& b) const {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y - x * b.z + y * b.w + z * b.x,
                w * b.z + x * b.y - y * b.x + z * b.w, w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Vec3 operator*(Vec3 v) const { Vec3 q{x, y, z}, t = Cross(q, v) * 2; return v + t * w + Cross(q, t); }
    constexpr bool operator==(const Quat&) const = default;
    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    static Quat Axis(Vec3 axis, float degrees) {
        float half = degrees * DegToRad / 2, s = std::sin(half);
        return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
    }
    // The angles are in degrees, applied about z, then x, then y, all about the fixed axes.
    static Quat Euler(Vec3 d) { return Axis({0, 1, 0}, d.y) * Axis({1, 0, 0}, d.x) * Axis({0, 0, 1}, d.z); }
    // The shorter way round; `t` may lie outside 0 to 1.
    static Quat Lerp(const Quat& a, const Quat& b, float t) {
        float s = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -t : t;
        Quat q{a.x * (1 - t) + b.x * s, a.y * (1 - t) + b.y * s, a.z * (1 - t) + b.z * s, a.w * (1 - t) + b.w * s};
        float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
        return length > 1e-6f ? Quat{q.x / length, q.y / length, q.z / length, q.w / length} : a;
    }
    static Quat Angle(float degrees) { return Axis({0, 0, 1}, degrees); }   // a rotation in the plane of the game
    float AngleZ() const { return std::atan2(2 * (w * z + x * y), 1 - 2 * (y * y + z * z)) * RadToDeg; }
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    constexpr Color operator+(const Color& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(const Color& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

struct Rect {                                     // x and y name the lower left corner
    float x = 0, y = 0, width = 0, height = 0;
    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool Overlaps(const Rect& o) const { return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top(); }
    constexpr bool operator==(const Rect&) const = default;
};

struct Bounds {                                   // a box that is empty until something is added
    Vec3 min{Infinity, Infinity, Infinity}, max{-Infinity, -Infinity, -Infinity};
    bool Empty() const { return min.x > max.x; }
    Vec3 Center() const { return (min + max) / 2; }
    Vec3 Size() const { return Empty() ? Vec3{} : max - min; }
    void Add(Vec3 p) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
    void Add(const Bounds& b) { if (!b.Empty()) { Add(b.min); Add(b.max); } }
};

// A transform: rotation, scale and shear in single precision, the position in double, so that a long run doesn't drift.
struct Affine {
    float m[9] = {1, 0, 0, 0, 1, 0, 0, 0, 1};     // three columns: where x, y and z point
    double at[3] = {0, 0, 0};

    static Affine Of(const double (&at)[3], const Quat& r, Vec3 s) {
        Vec3 x = r * Vec3{s.x, 0, 0}, y = r * Vec3{0, s.y, 0}, z = r * Vec3{0, 0, s.z};
        return {{x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z}, {at[0], at[1], at[2]}};
    }
    Vec3 Direction(Vec3 v) const {
        return {m[0] * v.x + m[3] * v.y + m[6] * v.z, m[1] * v.x + m[4] * v.y + m[7] * v.z, m[2] * v.x + m[5] * v.y + m[8] * v.z};
    }
    Vec3 Point(Vec3 v) const { Vec3 d = Direction(v); return {float(at[0] + d.x), float(at[1] + d.y), float(at[2] + d.z)}; }
    Vec3 Position() const { return {float(at[0]), float(at[1]), float(at[2])}; }
    Bounds Around(const Bounds& b) const { return b.Empty() ? Bounds() : Around(b.min, b.max); }   // the axis-aligned box around the transformed one
    Bounds Around(const Rect& r) const { return Around({r.x, r.y}, {r.Right(), r.Top()}); }
    Bounds Around(Vec3 a, Vec3 b) const {         // takes two opposite corners of a box
        // The least and the most that each axis adds: the same numbers as from all eight corners.
        auto low = [&](int i) { return std::min(m[i] * a.x, m[i] * b.x) + std::min(m[3 + i] * a.y, m[3 + i] * b.y) + std::min(m[6 + i] * a.z, m[6 + i] * b.z); };
        auto high = [&](int i) { return std::max(m[i] * a.x, m[i] * b.x) + std::max(m[3 + i] * a.y, m[3 + i] * b.y) + std::max(m[6 + i] * a.z, m[6 + i] * b.z); };
        return {{float(at[0] + low(0)), float(at[1] + low(1)), float(at[2] + low(2))}, {float(at[0] + high(0)), float(at[1] + high(1)), float(at[2] + high(2))}};
    }
    Affine operator*(const Affine& o) const {
        Vec3 x = Direction({o.m[0], o.m[1], o.m[2]}), y = Direction({o.m[3], o.m[4], o.m[5]}), z = Direction({o.m[6], o.m[7], o.m[8]});
        Affine r{{x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z}, {}};
        for (int i = 0; i < 3; i++) r.at[i] = at[i] + m[i] * o.at[0] + m[3 + i] * o.at[1] + m[6 + i] * o.at[2];
        return r;
    }
    Affine Inverse() const {
        Vec3 a{m[0], m[1], m[2]}, b{m[3], m[4], m[5]}, c{m[6], m[7], m[8]};
        float det = Dot(a, Cross(b, c));
        if (det == 0) return {};                  // scaled to 0: there is no inverse
        Vec3 x = Cross(b, c) / det, y = Cross(c, a) / det, z = Cross(a, b) / det;
        Affine r{{x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z}, {}};
        for (int i = 0; i < 3; i++) r.at[i] = -(r.m[i] * at[0] + r.m[3 + i] * at[1] + r.m[6 + i] * at[2]);
        return r;
    }
};
