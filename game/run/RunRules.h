// What holds in a run, set once before it starts.
#pragma once

struct RunRules {
    bool takesLives = true;                               // a hit costs lives
    bool isChased = true;                                 // by the collapse
    bool advances = true;                                 // the target ends a level and the next one follows; else a completed level ends the run
    bool reports = true;                                  // to statistics and analytics
    static RunRules OfTutorial() { return {false, false, false, false}; }
};
