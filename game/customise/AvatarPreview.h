// A small button with the picture and the name of a character or pet, grey unless it is selected.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Button;
class Image;
class Text;
struct EntityItemData;

class AvatarPreview final : public Component {
public:
    void Initialize(const EntityItemData& data);
    void SetSelected(bool selected);
    void UpdateEntity(const EntityItemData& data);
    Event<AvatarPreview*> OnClicked;

    void Awake() override;
    void Describe(Fields& f);
private:
    void OnPanelClicked() { OnClicked(this); }
    Ref<Image> iconImage;
    Ref<Text> nameText;
    Ref<Button> button;                                   // without one, it is the button on the same object
};
