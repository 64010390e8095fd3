// Shows all skins of the chosen character at once, and lets the player put one on.
#pragma once
#include "game/ui/AnimatedUIScreen.h"

class SkinListController;
class SoundEventSO;

class AvatarSkinsScreen final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void OnClose(const ScreenArgs& args) override;
    void OnLanguageChanged() override { ShowSkins(); }
    void Describe(Fields& f);
private:
    void OnCloseClicked() override;
    void ShowSkins();
    void OnWorn();

    Ref<SkinListController> skins;
    Ref<SoundEventSO> buttonClickSound, chosenSound;
};
