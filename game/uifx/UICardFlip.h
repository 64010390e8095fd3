// A card with two faces that turns about its upright axis, in game time.
#pragma once
#include "engine/scene/component.h"

class UICardFlip final : public Component {
public:
    Ref<GameObject> front, back;                          // the back is seen mirrored, unless it is turned by 180 degrees itself
    float flipDuration = 0.4f;

    void FlipCard() { if (!_isFlipping) Flip(0); }
    void FlipToFront() { if (_isFlipped && !_isFlipping) Flip(0); }
    void FlipToBack(float rotZ) { if (!_isFlipped && !_isFlipping) Flip(rotZ); }
    bool IsFlipped() const { return _isFlipped; }

    void OnDisable() override { if (_isFlipping) Finish(); }   // an interrupted flip is completed
    void Describe(Fields& f);
private:
    void Flip(float rotZ);
    Routine Turn();
    void ShowFace(bool backSide);
    void Finish();
    bool _isFlipped = false, _isFlipping = false;
    Quat _end;
};
