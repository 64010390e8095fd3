// What comes while the game runs, as in a browser. Elsewhere, all of it is there.
#pragma once

struct Delivery {
    static inline float ofLesson = 1, ofAll = 1;          // the parts that have arrived, 0 to 1: of what the first lesson shows, and of all but music
    static inline bool halted = false;                    // true while there is no connection. It is tried again
};
