#include "game/ui/UIScreenGroup.h"
#include "engine/ui/canvas.h"

COMPONENT(UIScreenGroup)

void UIScreenGroup::Awake() { canvasGroup = GetComponent<CanvasGroup>(); }

bool UIScreenGroup::IsActive() const { return gameObject->ActiveSelf(); }

void UIScreenGroup::SetActive(bool state) {
    gameObject->SetActive(state);                         // calls Awake the first time, which finds the group
    if (!canvasGroup) return;
    canvasGroup->alpha = state ? 1 : 0;
    canvasGroup->interactable = canvasGroup->blocksRaycasts = state;
}
