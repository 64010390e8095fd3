// The main loop in a window: frames until the game or the player quits.
#pragma once
#include <span>
#include <vector>

void RunLoop();

// The frame rate; may be changed at any time.
struct FrameRate {
    static inline bool verticalSync = true;               // each picture stays for the same number of the display's refreshes
    static inline int target = 60;                        // frames per second; 0: unlimited
    static inline bool isShown = true;                    // false in the first of the two frames that a slow phone makes for each picture

    static int RefreshesPerPicture(int display, int wanted);   // how many refreshes long a picture is seen, at the rate closest to the wanted one
    static int RefreshesPerPicture();                     // the same for this display and `target`
    static double Even();                                 // the rate at which the display shows equally long pictures, closest to `target`
};

// Keeps the target frame rate wherever the display doesn't limit it.
class FramePace {
public:
    double NextFrame(double now, bool display);           // returns the frame's start time. `display` says whether vertical sync is on
private:
    double _due = 0, _measuredFrom = 0;
    int _frames = 0;                                      // frames since `_measuredFrom`
    bool _waits = true;                                   // the display limits the frame rate, as far as known
};

// Decides which refreshes get a picture, where the system only calls at each of them. From these calls it learns Screen::refreshRate, also
// when the display slows down to save power, or while nobody touches it.
class RefreshPace {
public:
    bool IsDue(double now);                               // called at each refresh, with its time in seconds
    static int MeasureRate(std::span<double> spans);      // tells a display's rate by the seconds between some refreshes, which it sorts. 0: they don't tell it
private:
    void LearnRate();
    double _refresh = 0, _picture = 0;                    // the times of the last ones
    std::vector<double> _spans;
    int _slower = 0, _patience = 8;                       // how many measurements in a row were below the known rate, and how many it takes to believe them
    int _touches = 0;                                     // how many there were since the rate fell
    bool _isGuess = false;                                // the known rate may only be that of a slow game
};
