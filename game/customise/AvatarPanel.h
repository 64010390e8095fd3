// A character on a panel: a still figure, which moves and has a bright outline while it is selected.
#pragma once
#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

class CharacterData;
class Image;
class SkeletonGraphic;
class Text;

class AvatarPanel final : public Component {
public:
    void Setup(const CharacterData* data);
    void SetSelected(bool selected);
    void SetAnimated(bool animated);
    Event<> onClick;                                      // only raised when its object has a button

    void Awake() override;
    void Describe(Fields& f);
private:
    void EnsureSkeletonGraphic(const CharacterData& data);
    void HandleClick() { onClick(); }
    std::string ResolveIdleAnimationName() const;

    Ref<Image> iconImage;
    Ref<Text> nameText;
    Ref<GameObject> selectedHighlight, spineContainer;    // without spineContainer, it is the panel's own object
    float spineScale = 1, outlineScale = 1.06f;
    std::string idleAnimationOverride;
    bool enableOutlineOnSelected = true;
    Color outlineColor{1, 0.92f, 0.16f, 1};

    Ref<SkeletonGraphic> skeletonGraphic, outlineGraphic; // outlineGraphic is a larger copy behind the figure
    Ref<const CharacterData> currentData;
    Subscriptions _heard;
};
