// Makes a picture just large enough to cover a rectangle, without stretching it.
#include "engine/base/event.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"

ENUM(AspectSource, AutoFromGraphic, ManualRatio)

class AspectCoverFitter final : public Component {
public:
    Ref<RectTransform> target, reference;                 // by default, target is its own rectangle, and reference that of its parent
    AspectSource aspectSource = AspectSource::AutoFromGraphic;
    float manualAspect = 16 / 9.f;                        // width by height
    bool autoUpdate = true;                               // it follows each change of the reference's size

    void OnEnable() override {
        if (!target) target = RectTransform::Need(gameObject);
        if (!reference && gameObject->Parent()) reference = RectTransform::Need(gameObject->Parent());
        if (autoUpdate && reference) _heard.Add(reference->OnSizeChanged, this, &AspectCoverFitter::Apply);
        Apply();
    }
    void OnDisable() override { _heard.Clear(); }
    void Apply() {
        if (!target || !reference) return;
        const float aspect = Aspect(), width = reference->Width(), height = reference->Height();
        if (aspect <= FlattestAspect || width <= 0 || height <= 0) return;
        target->SetSize(aspect < width / height ? Vec2{width, width / aspect} : Vec2{height * aspect, height});
    }
    void Describe(Fields& f) { FIELDS(target, reference, aspectSource, manualAspect, autoUpdate); }
private:
    float Aspect() const {
        if (aspectSource == AspectSource::ManualRatio) return std::max(manualAspect, FlattestAspect);
        auto graphic = GetComponent<Graphic>();
        const Vec2 size = graphic ? graphic->PreferredSize(Infinity) : Vec2{};
        return size.y > 0 ? size.x / size.y : manualAspect;
    }
    static constexpr float FlattestAspect = 0.0001f;
    Subscriptions _heard;
};
COMPONENT(AspectCoverFitter)
