// What is the player's, as he has been shown it: wallet, levels, stars, characters and settings. Whatever way the game dies,
// the next start finds it as it stood at some moment of its last two seconds.
#pragma once
#include <deque>
#include <string>

class Belongings {
public:
    void Note();                                          // every frame
    std::string Lately() const;                           // to be handed to the process that goes on
    static bool Match(const std::string& lately);         // now; true until the profile is loaded
    static std::string Now();                             // "" while it isn't
private:
    struct Moment { double since; std::string all; };
    std::deque<Moment> _moments;                          // the first one stood two seconds ago
};
