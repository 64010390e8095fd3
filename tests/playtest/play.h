// One script played against the real game, on a stepped clock and without a window. What the steps of a script do is in steps/.
#pragma once
#include "tests/playtest/belongings.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/hacker.h"
#include "tests/playtest/runner.h"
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

// ---- for the steps ----

class Play;

struct Step {
    const char *name, *usage;
    void (*act)(Play& play, Words words);                 // without the name
    bool setsPhoneUp = false;                             // may stand before the game starts
};
extern const std::vector<Step> PhoneSteps, ScriptSteps, TouchSteps, SetupSteps, PictureSteps;   // each in a file of steps/

class Play {
public:
    explicit Play(const PlayOptions& options);
    void Run();
    void Do(const std::string& step);                     // a line of the script

    // ---- the words of a step; what can't be understood ends the script ----
    void Need(bool understood) const { if (!understood) Misread(); }
    Value Get(Words words);
    Value Get(const std::string& name) { return Get(Words(&name, 1)); }
    double Number(Words words, size_t i);
    void CountErrors();                                   // `errors` is up to date from here on

    struct Comparison {
        Words left, right;
        std::string sign;
    };
    Comparison Compare(Words words) const;
    bool Holds(const Comparison& c) { return Get(c.left).Holds(c.sign, Get(c.right)); }
    [[noreturn]] void Broken(const Comparison& c, const std::string& when);

    // ---- time ----
    void Frame();
    void Frames(double seconds);
    void Finish() { while (finger.Busy() || otherFinger.Busy()) Frame(); }

    // ---- the phone: steps/phone.cpp ----
    void SetUpPhone();                                    // as the options say
    void SetDevice(const std::string& size);
    void StartNow();
    void Kill();                                          // the script goes on in a new process
    void GoOnInNewProcess();

    void PrepareDrawing();                                // before a frame is drawn
    void SaveSound() const;
    std::string Turn() const;                             // the word of the innermost loop over words

    PlayOptions options;
    int line = 0;
    struct Loop {
        int line, left;
        std::vector<std::string> words;                   // the first is this turn's
    };
    std::vector<Loop> loops;
    int frameRate = 60;
    bool started = false;
    Finger finger, otherFinger{1};
    Runner runner;
    bool runnerPlays = false;
    Hacker hacker;
    Belongings belongings;

private:
    [[noreturn]] void Misread() const;
    bool RefuseCard();
    void DrawnFrame();
    void Listen();

    double _errorsBefore = 0;                             // counted by the processes that played the script so far
    const Step* _step = nullptr;
    std::vector<int16_t> _heard;
};
