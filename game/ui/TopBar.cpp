#include "game/ui/TopBar.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"
#include "game/ui/UIManager.h"

COMPONENT(TopBar)
void TopBar::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(goldText, screenTitleText, screenSubtitleText, screenContextRoot, backButton);
}

void TopBar::Awake() {
    AnimatedUIScreen::Awake();
    if (backButton) backButton->onClick.Add(this, &TopBar::OnBackClicked);
}
void TopBar::OnEnable() { if (UIManager::Instance) UIManager::Instance->RegisterTopBar(this); }
void TopBar::OnBackClicked() { if (UIManager::Instance) UIManager::Instance->Back(); }

static std::string TextOr(const std::string& key, const std::string& fallback) {
    std::string text = key.empty() ? "" : Localize(key);
    return text.empty() || text == key ? fallback : text;
}

void TopBar::ApplyScreenContext(const TopBarScreenContext& c) {
    if (screenContextRoot) screenContextRoot->SetActive(c.showContext);
    if (backButton) backButton->gameObject->SetActive(c.showContext && c.showBackButton);
    if (!c.showContext) return;
    if (screenTitleText) screenTitleText->text = TextOr(c.titleKey, c.fallbackTitle);
    if (!screenSubtitleText) return;
    screenSubtitleText->text = TextOr(c.subtitleKey, c.fallbackSubtitle);
    screenSubtitleText->gameObject->SetActive(!screenSubtitleText->text.empty());
}

RectTransform* TopBar::GetGoldTextRect() const { return goldText ? goldText->Transform() : nullptr; }
