// Runs one script in the real game, with a simulated clock and without a window. The steps are defined in steps/.
#pragma once
#include "engine/base/time.h"
#include "tests/playtest/belongings.h"
#include "tests/playtest/finger.h"
#include "tests/playtest/frames.h"
#include "tests/playtest/hacker.h"
#include "tests/playtest/person.h"
#include "tests/playtest/values.h"
#include <optional>

struct PlayOptions {
    std::string script, shots = "build/shots", data, device = "1920x1080", ads = "reward", start = "run";
    std::map<std::string, std::string> services = {{"signin", "answers"}, {"cloud", "answers"}, {"update", "answers"}};
    bool developer = false;                               // with the developer's tools
    std::string phone = "usual";                          // strong, usual or weak
    std::string frames;                                   // see FrameTimes; empty: what is usual for the phone
    bool hitches = false;                                 // prints the frames that take too long
    int seed = 1;
    double clock = 1767268800;                            // Time::utc at the start: 1 January 2026, 12:00 UTC
    int line = 0;                                         // first line for a process that continues a script; 0: from the beginning
    std::string sound;                                    // gets the recorded sound
    Names names;
    std::string owned;                                    // states of the player's belongings before a kill, see Belongings
};

void PrintLanguage();                                     // prints the steps and values that scripts can use
bool PlayScript(const PlayOptions& options);              // false when a step failed; the reason is printed

// The seeds from a script's comment "# seeds 1..20"; 1 if it has none.
std::vector<int> SeedsOf(const std::string& script);
bool ReadSeeds(const std::string& text, std::vector<int>& seeds);

// ---- for the steps ----

class Play;

struct Step {
    const char *name, *usage;
    void (*act)(Play& play, Words words);                 // `words` doesn't include the step's name
    bool setsPhoneUp = false;                             // may come before the game starts
};
extern const std::vector<Step> PhoneSteps, ScriptSteps, TouchSteps, SetupSteps, PictureSteps;   // one list for each file in steps/

class Play {
public:
    explicit Play(const PlayOptions& options);
    void Run();
    void Do(const std::string& step);                     // runs a line of the script

    // ---- the arguments of a step; a wrong one ends the script ----
    void Need(bool understood) const { if (!understood) Misread(); }
    Value Get(Words words);
    Value Get(const std::string& name) { return Get(Words(&name, 1)); }
    double Number(Words words, size_t i);
    void CountErrors();                                   // updates the value `errors`

    struct Comparison {
        Words left, right;
        std::string sign;
    };
    Comparison Compare(Words words) const;
    bool Holds(const Comparison& c) { return Get(c.left).Holds(c.sign, Get(c.right)); }
    [[noreturn]] void Broken(const Comparison& c, const std::string& when);

    // ---- time ----
    void Frame();
    void Frames(double seconds) { for (const double end = now + seconds; !IsAt(end);) Frame(); }
    bool IsAt(double time) const { return IsNow(time - now, std::min(frame, double(Time::maxDeltaTime))); }   // after a hang, the next step still takes its time
    double now = 0, frame = 0;                            // seconds since the script's process began, and in the last frame
    void Finish() { while (finger.Busy() || otherFinger.Busy()) Frame(); }

    // ---- the phone: steps/phone.cpp ----
    void SetUpPhone();                                    // applies the options
    void SetDevice(const std::string& size);
    void SetFrames();                                     // applies that option
    void StartNow();
    void Kill();                                          // the script continues in a new process
    void GoOnInNewProcess();

    void PrepareDrawing();                                // opens what is needed for drawing
    void SaveSound() const;
    std::string Turn() const;                             // the current word of the innermost loop over words

    PlayOptions options;
    int line = 0;
    struct Loop {
        int line, left;
        std::vector<std::string> words;                   // the first is the current one
    };
    std::vector<Loop> loops;
    bool started = false;
    Finger finger, otherFinger{1};
    Runner runner;
    std::optional<Person> person;                         // plays instead of the runner
    bool runnerPlays = false;
    Runner& Player() { return person ? *person : runner; }
    Hacker hacker;
    Belongings belongings;

private:
    [[noreturn]] void Misread() const;
    bool RefuseCard();
    void DrawnFrame();                                    // instead of RunPicture
    void Listen();

    double _errorsBefore = 0;                             // errors in earlier processes of this script
    const Step* _step = nullptr;
    FrameTimes _frames{FrameTimes::Usual};
    std::vector<int16_t> _heard;
};
