// The strip at the top of the menus: what the active screen is called, and the way back from it.
#pragma once
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/UIScreenTypeSO.h"

class Button;
class Text;

class TopBar final : public AnimatedUIScreen {
public:
    void ApplyScreenContext(const TopBarScreenContext& context);
    void ClearScreenContext() { ApplyScreenContext(TopBarScreenContext::Hidden); }
    RectTransform* GetGoldTextRect() const;               // or nullptr

    void Awake() override;
    void OnEnable() override;
    void Describe(Fields& f);
private:
    void OnBackClicked();
    Ref<Text> goldText, screenTitleText, screenSubtitleText;
    Ref<GameObject> screenContextRoot;
    Ref<Button> backButton;
};
