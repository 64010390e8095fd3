// Random numbers. One seed reaches every source, so the same seed and the same touches give the same run.
#pragma once
#include "engine/base/math.h"
#include <string>

// The process-wide source, for all that doesn't depend on a level's seed.
struct Random {
    static float Value();                                 // from 0 to 1, both included
    static float Range(float low, float high);            // both included
    static int Range(int low, int high);                  // `high` is excluded. Returns `low` if there is nothing between
    static Vec2 InsideUnitCircle();
    static void Seed(int seed);

    static std::string NewGuid();                         // 32 unique hexadecimal digits; repeatable after SeedEverything
    static int NewSeed();                                 // comes from the system's random bytes, or after SeedEverything from its seed
    static void SeedEverything(int seed);                 // makes all later seeds and identifiers repeatable
};

// An independent source: the same seed always yields the same numbers.
class SeededRandom {
public:
    explicit SeededRandom(int seed = Random::NewSeed());
    double Next();                                        // from 0 to 1, without 1
    int Next(int below) { return int(Next() * below); }
    int Next(int low, int high) { return int(Next() * (double(high) - low)) + low; }   // `high` is excluded
private:
    int _table[56] = {}, _a = 0, _b = 21;
};
