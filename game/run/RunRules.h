// The rules of a run, set once before it starts.
#pragma once

struct RunRules {
    bool takesLives = true;                               // a hit costs lives
    bool isChased = true;                                 // the collapse follows the player
    bool advances = true;                                 // the target ends a level and the next one follows; else a completed level ends the run
    bool reports = true;                                  // statistics and analytics count the run
    bool isLesson = false;                                // the first run, which teaches the moves
    static RunRules OfTutorial() { return {.takesLives = false, .isChased = false, .advances = false, .reports = false, .isLesson = true}; }
};
