#include "game/ui/UIScreen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "game/core/LocalizationManager.h"
#include "game/ui/UIManager.h"

void UIScreen::Describe(Fields& f) {
    FIELDS(canvasGroup, closeButton);
    SHOW(Id);
}

void UIScreen::Awake() {
    canvasGroup = gameObject->GetOrAddComponent<CanvasGroup>();
    if (closeButton) closeButton->onClick.Add(this, &UIScreen::OnCloseClicked);
    if (auto* texts = LocalizationManager::Instance.get()) texts->OnLanguageChanged.Add(this, &UIScreen::FollowLanguage);
}
bool UIScreen::IsVisible() const { return gameObject->ActiveInHierarchy(); }

void UIScreen::SetTouchable(bool touchable) { canvasGroup->interactable = canvasGroup->blocksRaycasts = touchable; }

void UIScreen::OnShow() {
    gameObject->SetActive(true);
    canvasGroup->alpha = 1;
    SetTouchable(true);
}

void UIScreen::OnHide(const ScreenArgs&) {
    if (!Alive() || !canvasGroup) return;
    canvasGroup->alpha = 0;
    SetTouchable(false);
    gameObject->SetActive(false);
}

void UIScreen::OnCloseClicked() {
    auto* screens = UIManager::Instance.get();
    if (!screens) return;
    if (screens->IsDialogOnTop(Id)) screens->BackDialog(); else screens->Back();
}
