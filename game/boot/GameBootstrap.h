// How the game uses the phone: how often it draws and steps, and that the display stays on. Applied once, before everything else.
#pragma once
#include "engine/scene/component.h"

class GameBootstrap final : public Component {
public:
    int targetFrameRate = 60;
    bool vSyncEnabled = false;                            // smoother; only used if the display's refresh rate is no higher than the target
    float fixedTimestep = 0.02f, maximumDeltaTime = 0.05f;   // seconds
    bool autoAdjustForDevice = true;                      // sets targetFrameRate and fixedTimestep by what the phone can do
    bool enableMultiTouch = true, logSettings = true;

    void ApplySettings();
    void AdjustForDevice();
    static int GetScreenRefreshRate();

    void Awake() override;
    void Describe(Fields& f);
private:
    void GiveMemoryBack();
    Routine MeasureDevice();
    static inline Ref<GameBootstrap> _first;              // only this one acts
};
