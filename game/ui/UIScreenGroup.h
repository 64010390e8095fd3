// Shows and hides a panel that is no screen of its own.
#pragma once
#include "engine/scene/component.h"

class CanvasGroup;

class UIScreenGroup final : public Component {
public:
    void Show() { SetActive(true); }
    void Hide() { SetActive(false); }
    void SetActive(bool state);                           // seen and touchable, or neither
    bool IsActive() const;                                // by itself, whatever its parents are

    void Awake() override;
    void Describe(Fields&) {}
private:
    Ref<CanvasGroup> canvasGroup;                         // the one on the same object; it may be missing
};
