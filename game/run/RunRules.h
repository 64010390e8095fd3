// The rules of a run, set once before it starts.
#pragma once

struct RunRules {
    bool takesLives = true;                               // a hit costs lives
    bool isChased = true;                                 // by the collapse
    bool advances = true;                                 // the target ends a level and the next one follows; else a completed level ends the run
    bool reports = true;                                  // to statistics and analytics
    bool isLesson = false;                                // the first run, which teaches the moves
    static RunRules OfTutorial() { return {.takesLives = false, .isChased = false, .advances = false, .reports = false, .isLesson = true}; }
};
