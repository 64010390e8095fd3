#include "engine/base/random.h"
#include <cstdio>
#include <random>

namespace {
uint64_t state = 0x9E3779B97F4A7C15;
std::mt19937 seeds;
std::mt19937_64 guids{(uint64_t(std::random_device{}()) << 32) + std::random_device{}()};
bool seeded = false;

uint32_t Draw() {                                         // a linear congruential generator with permuted output
    uint64_t old = state;
    state = old * 6364136223846793005u + 1442695040888963407u;
    uint32_t mixed = uint32_t((old >> 18 ^ old) >> 27), turn = uint32_t(old >> 59);
    return mixed >> turn | mixed << (-turn & 31);
}
}

float Random::Value() { return float(Draw() >> 8) / float(0xFFFFFF); }
float Random::Range(float low, float high) { return low + (high - low) * Value(); }
int Random::Range(int low, int high) { return high <= low ? low : int(low + int64_t(uint64_t(Draw()) * uint64_t(int64_t(high) - low) >> 32)); }

Vec2 Random::InsideUnitCircle() {
    float angle = Value() * 2 * Pi, radius = std::sqrt(Value());
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}

void Random::Seed(int seed) {
    state = uint64_t(uint32_t(seed)) * 0x9E3779B97F4A7C15 + 1;
    Draw();
}

int Random::NewSeed() { return seeded ? int(seeds() & 0x7FFFFFFF) : int(std::random_device{}() & 0x7FFFFFFF); }

std::string Random::NewGuid() {                           // version 4: the 13th digit is a 4, the 17th 8 to b
    uint64_t high = (guids() & ~0xF000ull) | 0x4000, low = guids() >> 2 | 1ull << 63;
    char text[33];
    std::snprintf(text, sizeof text, "%016llx%016llx", (unsigned long long)high, (unsigned long long)low);
    return text;
}

void Random::SeedEverything(int seed) {
    seeds.seed(uint32_t(seed));
    guids.seed(uint32_t(seed));
    seeded = true;
    Seed(seed);
}

// A subtractive generator over a table of 55 numbers.
static constexpr int Modulus = 2147483647;

SeededRandom::SeededRandom(int seed) {
    int last = 161803398 - (seed == -Modulus - 1 ? Modulus : std::abs(seed)), next = 1;
    _table[55] = last;
    for (int i = 1; i < 55; i++) {
        int at = 21 * i % 55;
        _table[at] = next;
        next = last - next;
        if (next < 0) next += Modulus;
        last = _table[at];
    }
    for (int round = 0; round < 4; round++)
        for (int i = 1; i < 56; i++) {
            _table[i] = int(uint32_t(_table[i]) - uint32_t(_table[1 + (i + 30) % 55]));
            if (_table[i] < 0) _table[i] += Modulus;
        }
}

double SeededRandom::Next() {
    if (++_a > 55) _a = 1;
    if (++_b > 55) _b = 1;
    int n = int(uint32_t(_table[_a]) - uint32_t(_table[_b]));
    if (n == Modulus) n--;
    if (n < 0) n += Modulus;
    _table[_a] = n;
    return n * (1.0 / Modulus);
}
