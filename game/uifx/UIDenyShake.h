// Shakes its object, and flashes, when the player asks for something that he can't have.
#pragma once
#include "engine/scene/component.h"
#include <optional>

class Image;

class UIDenyShake final : public Component {
public:
    void Play();
    bool IsPlaying() const { return bool(_routine); }
    void OnDisable() override { Settle(); }
    void Describe(Fields& f);
private:
    Routine Shake();
    void Settle();
    float duration = 0.25f;
    bool useFlash = true;
    Ref<Image> flashOverlay;                              // seen only while it shakes
    Color flashColor{1, 0.2f, 0.2f, 0.5f};
    RoutineHandle _routine;
    std::optional<Vec2> _rest;                            // its position before the shake, while it is shaken
    Color _restColor;                                     // the usual colour of the overlay
};
