// Watches what the player owns: wallet, levels, stars, characters and settings. If the game is killed, the next start must find the
// state of some moment in the last two seconds.
#pragma once
#include <deque>
#include <string>

class Belongings {
public:
    void Note();                                          // call it every frame
    const std::string& Loss() const { return _loss; }     // what the player lost in the last frame for nothing, or ""
    std::string Lately() const;                           // the states of the last two seconds, to pass to the next process
    static bool Match(const std::string& lately);         // whether the current state is one of these; true until the profile is loaded
    static std::string Now() { return Look().all; }       // "" until the profile is loaded
private:
    struct Moment {
        std::string all;
        int coins = 0, gems = 0;
        int kept = 0;                                     // number of things that can't be sold or used up
        int others = 0;                                   // number of other things that can be bought
        double since = 0;
    };
    static Moment Look();
    void Compare(const Moment& before, const Moment& now);
    std::deque<Moment> _moments;                          // the first one is the state two seconds ago
    double _paid = -1;                                    // time of the last purchase
    std::string _loss;
};
