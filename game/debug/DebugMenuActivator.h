// Opens the developer menu after five taps in the top right corner. Time stands still while it is open.
#pragma once
#include "engine/scene/component.h"
#include "game/debug/CornerTaps.h"
#include <optional>

class DebugScreenDynamic;
class Template;

class DebugMenuActivator final : public Component {
public:
    static inline Ref<DebugMenuActivator> Instance;

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    void ShowDebugMenu();
    void OnDebugScreenClosed();
    void ApplyDebugPause();
    void ReleaseDebugPause();

    float tapZoneSize = 0.1f;                             // the size of the corner, as a part of the screen
    int tapCountToActivate = 5;
    float tapResetTime = 2;                               // seconds without a tap after which the count restarts
    Ref<Template> debugScreenPrefab;

    CornerTaps _taps{Align::TopRight};
    Ref<DebugScreenDynamic> _menu;                        // belongs to the scene, and may be destroyed with it
    bool _holdsPause = false, _runWasPaused = false;
    std::optional<float> _previousTimeScale;              // it is set when there was no time manager to ask for a pause
};
