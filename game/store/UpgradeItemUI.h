// A tile that shows an upgrade with its level, and raises an event when it is tapped, also while it is locked.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/component.h"

class Button;
class CanvasGroup;
class Image;
class Sprite;
class Text;

class UpgradeItemUI final : public Component {
public:
    void Initialize(const std::string& upgradeId, int level, Sprite* icon, bool unlocked);
    void SetLevel(int level);
    void SetLocked(bool locked);
    const std::string& UpgradeId() const { return _upgradeId; }
    bool IsLocked() const { return _isLocked; }
    Event<const std::string&> OnClicked;

    void Awake() override;
    void Describe(Fields& f);
private:
    void Click() { OnClicked(_upgradeId); }

    Ref<Image> iconImage;
    Ref<Text> titleText, levelText;
    Ref<GameObject> lockOverlay;
    Ref<CanvasGroup> canvasGroup;
    Ref<Button> button;                                   // without: the tile's own
    float lockedAlpha = 0.4f;
    std::string _upgradeId;
    bool _isLocked = false;
};
