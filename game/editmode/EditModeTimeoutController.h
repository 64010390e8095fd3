// The time limit of one stay in the edit mode.
#pragma once
#include "engine/base/time.h"
#include "game/editmode/EditModeSettings.h"
#include <limits>

class EditModeTimeoutController {
public:
    explicit EditModeTimeoutController(const EditModeSettings& settings) : _settings(settings) {}

    void Reset() { _timer = 0; _triggered = false; }
    bool Tick() {                                         // true once in a stay: in the frame in which it runs out
        if (!IsLimited() || _triggered) return false;
        _timer += _settings.useUnscaledTimeForTimeout ? Time::unscaledDeltaTime : Time::deltaTime;
        return _triggered = _timer >= _settings.editTimeoutDuration;
    }
    bool IsLimited() const { return _settings.enableEditTimeout; }
    float TimeRemaining() const { return IsLimited() ? std::max(0.f, _settings.editTimeoutDuration - _timer) : std::numeric_limits<float>::max(); }
    float TimeProgress01() const { return IsLimited() && _settings.editTimeoutDuration > 0 ? Clamp01(_timer / _settings.editTimeoutDuration) : 0; }
private:
    const EditModeSettings& _settings;
    float _timer = 0;
    bool _triggered = false;
};
