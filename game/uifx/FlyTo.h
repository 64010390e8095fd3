// Something on the canvas flies to another place there, grows or shrinks on its way, and stays. On real time.
//
//     co_await FlyTo(card, button->Transform()->WorldPoint(), 0.1f, 0.4f);
#pragma once
#include "engine/scene/object.h"
#include "game/core/Tween.h"
#include "game/ui/Ease.h"

inline Routine FlyTo(Ref<GameObject> what, Vec3 to, float toScale, float duration) {
    const Vec3 from = what->Position(), size = what->LocalScale();
    auto step = [&](float t) {
        const float way = Ease::InBack(t);                // first moves back a little
        what->SetPosition(from + (to - from) * way);
        what->SetLocalScale(Lerp(size, size * toScale, t));
    };
    co_await TweenSteps(duration, step);
}
