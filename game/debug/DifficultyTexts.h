// What the developer menu says of difficulty, of the rhythm of segments, and of the level generator.
#pragma once
#include <string>

class LevelGenerator;

struct DifficultyTexts {
    static std::string Short();
    static std::string Details();
    static std::string ShortRhythm();
    static std::string Difficulty();
    static std::string Rhythm();
    static std::string Generator();
    static LevelGenerator* GetLevelGenerator();           // the run's generator, or nullptr
};
