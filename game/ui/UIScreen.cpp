#include "game/ui/UIScreen.h"
#include "engine/ui/canvas.h"

void UIScreen::Describe(Fields& f) {
    FIELDS(canvasGroup);
    SHOW(Id);
}

void UIScreen::Awake() { canvasGroup = gameObject->GetOrAddComponent<CanvasGroup>(); }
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
