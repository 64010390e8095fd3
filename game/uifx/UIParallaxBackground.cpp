// Shifts layers of a picture with the finger, near ones more than far ones: so it gets depth. On real time.
#include "engine/ui/rect.h"
#include "game/uifx/Motion.h"
#include "game/uifx/PanelTilt.h"

class UIParallaxBackground final : public Component {
public:
    struct Layer {
        Ref<RectTransform> target;
        float strength = 30;                              // canvas units, with the finger at the edge of the screen
        float responsiveness = 4;                         // per second
        void Describe(Fields& f) { FIELDS(target, strength, responsiveness); }
    };
    std::vector<Layer> layers;

    void OnEnable() override {
        _origins.clear();
        for (auto& layer : layers) _origins.push_back(layer.target ? layer.target->AnchoredPosition() : Vec2{});
    }
    void Update() override {
        const Vec2 pointer = GetNormalizedPointer();
        for (size_t i = 0; i < layers.size(); i++) {
            RectTransform* target = layers[i].target.get();
            if (!target) continue;
            const Vec2 at = target->AnchoredPosition(), goal = _origins[i] + pointer * layers[i].strength;
            target->SetAnchoredPosition(Lerp(at, goal, Following(layers[i].responsiveness)));
        }
    }
    void OnDisable() override {                           // or the shifted positions would become the origins next time
        for (size_t i = 0; i < layers.size(); i++) if (layers[i].target) layers[i].target->SetAnchoredPosition(_origins[i]);
    }
    void Describe(Fields& f) { FIELDS(layers); }
private:
    // -1 to 1 on both axes, never further from the middle than 1.
    static Vec2 GetNormalizedPointer() {
        const Vec2 n = PanelTilt::GetPointerNormalized() * 2 - Vec2{1, 1};
        return n / std::max(Length(n), 1.f);
    }
    std::vector<Vec2> _origins;                           // where the layers are at rest
};
COMPONENT(UIParallaxBackground)
