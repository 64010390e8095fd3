// What holds in a run, set once before it starts. A tutorial run switches all of it off.
#pragma once

struct RunRules {
    bool takesLives = true;                               // a hit costs lives
    bool isChased = true;                                 // by the collapse
    bool advances = true;                                 // the score target ends a level, and the next one follows
    bool reports = true;                                  // to statistics and analytics
};
