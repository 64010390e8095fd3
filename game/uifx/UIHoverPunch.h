// Swells for a moment when a finger or the mouse comes over it or leaves it. On real time.
#pragma once
#include "engine/ui/pointer.h"
#include <optional>

class UIHoverPunch final : public Component, public IHoverHandler {
public:
    float punchScale = 1.05f, duration = 0.15f, RestScale = 1;
    bool Suppressed = false;                              // true: it ignores the pointer

    void PlayPunch(float target);
    bool IsAnimating() const { return bool(_routine); }
    void OnPointerEnter(const PointerEvent&) override { if (!Suppressed) PlayPunch(punchScale); }
    void OnPointerExit(const PointerEvent&) override { if (!Suppressed) PlayPunch(RestScale); }
    void OnDisable() override { Settle(); }
    void Describe(Fields& f);
private:
    Routine Swell(float target);
    void Settle();                                        // ends at the size that it leads to, also when it is interrupted
    RoutineHandle _routine;
    std::optional<float> _target;                         // while it swells
};
