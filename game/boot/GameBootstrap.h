// How the game uses the phone: how often it draws and steps, and that the display stays on. Applied once, before everything else.
#pragma once
#include "engine/scene/component.h"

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
    static constexpr int HighestFrameRate = 120;
    int _kept = HighestFrameRate;                         // the phone can't keep more frames per second than this, as far as known
    static inline Ref<GameBootstrap> _first;              // only this one acts
};
