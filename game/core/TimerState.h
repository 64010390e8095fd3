// A countdown that its owner steps.
#pragma once

class TimerState {
public:
    void Start(float seconds) { SetDuration(seconds); }
    void SetDuration(float seconds) { _remaining = seconds; }
    void Reset() { _remaining = 0; }
    float Remaining() const { return _remaining; }
    bool IsExpired() const { return _remaining <= 0; }
    bool Tick(float deltaTime) {                          // true only in the step that ends it
        if (IsExpired()) return false;
        _remaining -= deltaTime;
        return IsExpired();
    }
private:
    float _remaining = 0;
};
