// Plays a run like a person: deals with one danger after the other, needs time to decide on a move, and makes it a little too early or
// too late. The number of hits shows how hard the road is.
#pragma once
#include "engine/base/random.h"
#include "tests/playtest/runner.h"

float Noise(SeededRandom& dice);                          // normally distributed, with a deviation of 1

class Person final : public Runner {
public:
    struct Skill {
        float thinking;                                   // median seconds from seeing a danger to knowing the move
        float timing;                                     // standard deviation of when the move is made, in seconds
        float lapse;                                      // chance of being late for lack of attention
        bool isKeen;                                      // collects coins while there is no danger
    };
    Person(const Skill& skill, int seed) : _skill(skill), _dice(seed) { _seesPickups = skill.isKeen; }

    bool isHasty = false;                                 // dashes wherever that is safe
    float distraction = 0;                                // seconds that each decision takes longer
    int moves = 0;                                        // made to avoid a danger, or to hurry
    double longestPause = 0;                              // seconds between two such moves
    void StartPause();                                    // begins to measure a pause now
protected:
    Move Choose(Sight& sight) override;
private:
    struct Danger {
        float met = 0;                                    // seconds until it would hurt
        Foresight::Window window;                         // the window for the simplest move that avoids the danger. Without a move, several are needed
    };
    static bool Foresee(Sight& sight, float margin, Danger& danger);   // returns false if nothing comes
    Move Escape(const Danger& danger, Sight& sight);
    Move Collect(Sight& sight) const;

    Skill _skill;
    SeededRandom _dice;
    // The danger that is being avoided:
    double _danger = -100;                                // its place, in metres of the run
    double _knows = 0, _due = 0;                          // game time when the player has decided on a move, and when it is best made
    float _mistake = 0;                                   // seconds by which the move comes too late
    Move _plan = Move::None;
    double _pauseStart = 0;
};

inline constexpr int CoinsPerGem = 60;                    // for comparing prices and pay

inline constexpr Person::Skill NewcomerSkill{.thinking = 0.5f, .timing = 0.12f, .lapse = 0.04f, .isKeen = false};
inline constexpr Person::Skill RegularSkill{.thinking = 0.4f, .timing = 0.09f, .lapse = 0.03f, .isKeen = true};
inline constexpr Person::Skill QuickSkill{.thinking = 0.3f, .timing = 0.07f, .lapse = 0.02f, .isKeen = true};
