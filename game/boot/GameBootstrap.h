// How the game uses the phone: how often it draws and steps, and that the display stays on. Applied once, before everything else.
#pragma once
#include "engine/scene/component.h"
#include <climits>

class GameBootstrap final : public Component {
public:
    int targetFrameRate = 60;
    bool vSyncEnabled = false;                            // smoother: the display then shows all pictures equally long
    float fixedTimestep = 0.02f, maximumDeltaTime = 0.05f;   // seconds
    bool autoAdjustForDevice = true;                      // sets targetFrameRate and fixedTimestep by what the phone can do
    bool enableMultiTouch = true, logSettings = true;

    void ApplySettings();
    void AdjustForDevice();
    static int GetScreenRefreshRate();

    void Awake() override;
    void OnApplicationPause(bool aside) override;
    void Describe(Fields& f);
private:
    void GiveMemoryBack();
    void ChooseFrameRate();
    Routine WatchFrameRate();
    // `share` is the part of the pictures that came in a span of play.
    void SpareHotPhone(double share);
    void TryFullRate();
    void RateHardware(double share);
    void CountAsWeaker();
    int _tooFast = INT_MAX;                               // the phone can't keep so many frames per second, as far as known
    double _hotUntil = Infinity;                          // then it may have cooled down. A time of the real clock
    int _lateSpans = 0;                                   // how many spans in a row had late pictures
    int _ratedSpans = 0, _slowSpans = 0;                  // how many spans at the lowest rate have been rated, and how many of them were slow
    static inline Ref<GameBootstrap> _first;              // only this one acts
};
