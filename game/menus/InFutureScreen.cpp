// Says that something will come later.
#include "engine/ui/controls.h"
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/UIManager.h"

class InFutureScreen final : public AnimatedUIScreen {
public:
    void Awake() override {
        AnimatedUIScreen::Awake();
        if (closeButton) closeButton->onClick.Add(this, &InFutureScreen::OnCloseClicked);
    }
    void Describe(Fields& f) { AnimatedUIScreen::Describe(f); FIELDS(closeButton); }
private:
    void OnCloseClicked() { UIManager::Instance->Back(); }
    Ref<Button> closeButton;
};
COMPONENT(InFutureScreen)
