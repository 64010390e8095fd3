#include "engine/base/time.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "game/core/IRun.h"

// On the button that leaves a screen: a phone's back key presses it, and so does Escape, whenever a finger could.
class BackKey final : public Component {
public:
    void Update() override {
        static int64_t usedIn = -1;                       // a frame: what the first button opens isn't closed at once
        if (!Input::KeyDown("Escape") || usedIn == Time::frameCount) return;
        if (IRun* run = IRun::Current(); run && run->IsEdited) return;   // there, it takes back what is being placed
        auto* rect = RectTransform::Need(gameObject);
        auto* hit = Pointers::Raycast(rect->ScreenArea(rect->LocalRect()).Center());
        if (!hit || !hit->gameObject->IsChildOf(gameObject)) return;
        usedIn = Time::frameCount;
        GetComponent<Button>()->Click();
    }
};
COMPONENT(BackKey)
