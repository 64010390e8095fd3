// The heads-up display of a run. The screen manager shows it whenever a run starts.
#pragma once
#include "game/ui/UIScreen.h"

class RectTransform;

class HUD final : public UIScreen {
public:
    Ref<RectTransform> coinIconTarget;                    // where collected coins fly to
    void Reactivate();                                    // for the run that has just started

    void Awake() override;
    void OnDestroy() override;
    void Describe(Fields& f);
};
