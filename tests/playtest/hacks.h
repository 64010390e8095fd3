// Measures whether the hacks are fair to somebody who has never seen them.
#pragma once

// Lets many first-timers play each hack in each language. Prints how many win, and how long each hack stops the run.
bool MeasureHacks(int tries);

// Tests that first-timers usually win. Prints how many hacks passed.
bool TestHacks();
