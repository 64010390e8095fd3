// Shows all skins of the chosen character at once, and lets the player put one on.
#pragma once
#include "game/ui/UIScreen.h"

class Button;
class SkinListController;
class SoundEventSO;

class AvatarSkinsScreen final : public UIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnClose(const ScreenArgs& args) override;
    void Describe(Fields& f);
private:
    void OnCloseClicked();
    void OnWorn();

    Ref<Button> closeButton;
    Ref<SkinListController> skins;
    Ref<SoundEventSO> buttonClickSound, chosenSound;
};
