// Steps that wait, compare, calculate and repeat.
#include "tests/playtest/play.h"
#include <cstdio>

static constexpr double Patience = 30;                    // default time limit of `wait screen` and `wait state`, in seconds

static void WaitUntil(Play& play, const Play::Comparison& c, double seconds) {
    for (const double end = play.now + seconds; !play.Holds(c);) {
        if (play.IsAt(end)) play.Broken(c, " within " + Value(seconds).Text() + " seconds");
        play.Frame();
    }
}

const std::vector<Step> ScriptSteps = {
    {"wait", "SECONDS | screen NAME [SECONDS] | state STATE [SECONDS] | VALUE OP VALUE SECONDS", [](Play& play, Words w) {
        if (w.size() >= 2 && w.size() <= 3 && (w[0] == "screen" || w[0] == "state"))
            return WaitUntil(play, {w.first(1), w.subspan(1, 1), "="}, w.size() == 3 ? play.Number(w, 2) : Patience);
        if (w.size() < 4) return play.Frames(play.Get(w).Number());
        WaitUntil(play, play.Compare(w.first(w.size() - 1)), play.Number(w, w.size() - 1));
    }},
    {"expect", "VALUE OP VALUE", [](Play& play, Words w) {
        Play::Comparison c = play.Compare(w);
        if (!play.Holds(c)) play.Broken(c, "");
    }},
    {"let", "NAME = VALUE", [](Play& play, Words w) {
        play.Need(w.size() >= 3 && w[1] == "=");
        play.options.names[w[0]] = play.Get(w.subspan(2));
    }},
    {"print", "VALUE", [](Play& play, Words w) { std::printf("%s: %s\n", Join(w).c_str(), play.Get(w).Text().c_str()); }},

    // ---- loops; a restart or a kill ends them ----
    {"repeat", "TIMES | WORD WORD... (once for each word, which replaces $ in the steps)", [](Play& play, Words w) {
        if (w.size() > 1) play.loops.push_back({play.line, int(w.size()) - 1, {w.begin(), w.end()}});
        else play.loops.push_back({play.line, int(play.Number(w, 0)) - 1, {}});
    }},
    {"again", "[until VALUE OP VALUE] (ends the steps of a repeat. until: ends the repeat as soon as this holds, and fails if it never does)", [](Play& play, Words w) {
        play.Need(!play.loops.empty() && (w.empty() || w[0] == "until"));
        Play::Loop& loop = play.loops.back();
        if (!w.empty()) {
            const Play::Comparison goal = play.Compare(w.subspan(1));
            if (play.Holds(goal)) return play.loops.pop_back();
            if (loop.left <= 0) play.Broken(goal, " after the last repeat");
        }
        if (loop.left-- <= 0) return play.loops.pop_back();
        play.line = loop.line;
        if (!loop.words.empty()) loop.words.erase(loop.words.begin());
    }},
};
