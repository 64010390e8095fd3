// Moves the right edge of its object to and fro. On real time.
#include "engine/ui/rect.h"
#include "game/uifx/Motion.h"

class RectTransformPingPong final : public Component {
public:
    float minRight = 800, maxRight = 900;                 // how far the right edge is beyond the anchor
    float speed = 1;                                      // ways a second
    void Update() override {
        auto* rect = RectTransform::Need(gameObject);
        const float at = float(std::fmod(Time::realtime * std::abs(speed), 2.));
        rect->SetOffsets(rect->OffsetMin(), {Lerp(minRight, maxRight, 1 - std::abs(at - 1)), rect->OffsetMax().y});
    }
    void Describe(Fields& f) { FIELDS(minRight, maxRight, speed); }
};
COMPONENT(RectTransformPingPong)
