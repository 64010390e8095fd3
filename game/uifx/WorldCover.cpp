// For an opaque background that fills the screen: while it is fully opaque, the world behind it isn't drawn.
#include "engine/draw/draw.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

class WorldCover final : public Component {
public:
    void LateUpdate() override { Cover(IsOpaque()); }
    void OnDisable() override { Cover(false); }
private:
    void Cover(bool covers) {
        if (covers != std::exchange(_covers, covers)) CoverWorld(covers);
    }
    bool IsOpaque() const {
        auto ground = gameObject->GetComponent<Graphic>();
        if (!ground || ground->color.a < 1) return false;
        for (GameObject* object = gameObject; object; object = object->Parent())
            if (auto group = object->GetComponent<CanvasGroup>(); group && group->alpha < 1) return false;
        return true;
    }
    bool _covers = false;
};
COMPONENT(WorldCover)
