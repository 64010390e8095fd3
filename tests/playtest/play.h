// One script played against the real game, on a stepped clock and without a window.
#pragma once
#include "tests/playtest/values.h"

struct PlayOptions {
    std::string script, shots = "build/shots", data, device = "1920x1080", ads = "reward", start = "run";
    std::map<std::string, std::string> services = {{"signin", "answers"}, {"cloud", "answers"}, {"update", "answers"}};
    bool developer = false;                               // with his tools
    bool weak = false;                                    // the phone
    bool hitches = false;                                 // names the frames that take too long
    int seed = 1;
    double clock = 1767268800;                            // when it begins: 1 January 2026, 12:00 UTC
    int line = 0;                                         // where it goes on in a new process; 0: it begins
    std::string sound;                                    // the file that gets what the loudspeaker would play
    Names names;
    std::string owned;                                    // what the player had when the process before this one was killed
};

void PrintLanguage();                                     // the steps and values that scripts know
bool PlayScript(const PlayOptions& options);              // false when a step did not hold; it is named on standard output

// The seeds that a script's comment "# seeds 1..20" asks for, or just 1.
std::vector<int> SeedsOf(const std::string& script);
bool ReadSeeds(const std::string& text, std::vector<int>& seeds);
