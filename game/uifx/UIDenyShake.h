// Shakes its object, and flashes, when the player asks for something that he can't have.
#pragma once
#include "engine/scene/component.h"

class Image;

class UIDenyShake final : public Component {
public:
    void Play();
    bool IsPlaying() const { return bool(_routine); }
    void Describe(Fields& f);
private:
    Routine Shake();
    float duration = 0.25f;
    bool useFlash = true;
    Ref<Image> flashOverlay;                              // seen only while it shakes
    Color flashColor{1, 0.2f, 0.2f, 0.5f};
    RoutineHandle _routine;
    Vec2 _rest;                                           // where it stands while it isn't shaken
};
