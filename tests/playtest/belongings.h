// What is the player's, as he has been shown it: wallet, levels, stars, characters and settings. Whatever way the game dies,
// the next start finds it as it stood at some moment of its last two seconds.
#pragma once
#include <deque>
#include <string>

class Belongings {
public:
    void Note();                                          // every frame
    const std::string& Loss() const { return _loss; }     // what the last frame took from him and gave nothing for, or ""
    std::string Lately() const;                           // to be handed to the process that goes on
    static bool Match(const std::string& lately);         // now; true until the profile is loaded
    static std::string Now() { return Look().all; }       // "" while it isn't
private:
    struct Moment {
        std::string all;
        int coins = 0, gems = 0;
        int kept = 0;                                     // things that nobody can sell or use up
        int others = 0;                                   // that can be bought, too
        double since = 0;
    };
    static Moment Look();
    void Compare(const Moment& before, const Moment& now);
    std::deque<Moment> _moments;                          // the first one stood two seconds ago
    double _paid = -1;                                    // when he last bought something
    std::string _loss;
};
