#include "game/ui/UIAnimationHelper.h"
#include "engine/base/guard.h"
#include "game/core/EventBus.h"
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIScreenTypeSO.h"

template <class E> static void Tell(const std::string& id) { if (!id.empty()) EventBus::Instance().Publish(E{id}); }

void UIAnimationHelper::ShowWithAnimation(UIScreen* screen, const ScreenArgs& args) {
    if (!screen) return;
    const std::string id = screen->Id;
    Tell<UIManager::UIScreenWillShowEvent>(id);
    // A screen that fails in one of these is shown all the same, so that the player can leave it.
    Guard(typeid(*screen).name(), [&] { screen->OnShow(); });
    Guard(typeid(*screen).name(), [&] { screen->OnOpen(args); });
    if (!screen->Alive()) return;                         // it closed itself right away
    if (auto* animated = dynamic_cast<IAnimatedScreen*>(screen)) animated->PlayShowAnimationIfConfigured();
    Tell<UIManager::UIScreenShownEvent>(id);
}

void UIAnimationHelper::HideWithAnimation(UIScreen* screen, const UIScreenTypeSO* type, const ScreenArgs& args, std::function<void()> onComplete) {
    if (!screen) { if (onComplete) onComplete(); return; }
    const std::string id = screen->Id;
    auto hidden = [id, done = std::move(onComplete)] {
        Tell<UIManager::UIScreenHiddenEvent>(id);
        if (done) done();
    };
    auto* animated = dynamic_cast<IAnimatedScreen*>(screen);
    PanelAnimationConfigSO* config = type ? type->animationConfig.get() : nullptr;
    if (animated && config && config->hide.type != UIAnimationType::None) {
        animated->ApplyAnimationConfig(config);
        Tell<UIManager::UIScreenWillHideEvent>(id);
        animated->HideWithAnimation(std::move(hidden), args);
        return;
    }
    Tell<UIManager::UIScreenWillHideEvent>(id);
    screen->OnHide(args);
    hidden();
}
