#include "engine/draw/draw.h"
#include "engine/platform/screen.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

// For an opaque graphic, or an object that is filled with opaque graphics. If it covers the lower part of the screen, or all of it,
// the world isn't drawn there, unless the graphic or one of its CanvasGroups is translucent. It must be neither rotated nor clipped.
class WorldCover final : public Component {
public:
    float CoveredPart() const {
        auto picture = GetComponent<Graphic>();
        if (picture && (!picture->Enabled() || picture->color.a * picture->tint.a < 1)) return 0;
        for (GameObject* object = gameObject; object; object = object->Parent())
            if (auto group = object->GetComponent<CanvasGroup>(); group && group->alpha < 1) return 0;
        auto* rect = RectTransform::Need(gameObject);
        const Rect area = rect->ScreenArea(rect->LocalRect());
        constexpr float Edge = 0.5f;                      // pixels that may stay uncovered at an edge
        return area.x <= Edge && area.y <= Edge && area.Right() >= float(Screen::width) - Edge ? area.Top() / float(Screen::height) : 0;
    }
};
COMPONENT(WorldCover)

static float CoveredPart() {
    float covered = 0;
    for (Component* c : ComponentTypeOf<WorldCover>().live) if (c && c->Alive()) covered = std::max(covered, static_cast<WorldCover*>(c)->CoveredPart());
    return covered;
}
[[maybe_unused]] static const bool coverSource = (SetCoverSource(CoveredPart), true);
