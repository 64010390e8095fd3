// The menu of a paused run: resume, restart the level, leave the run, or change the settings. It opens on real time: the
// backdrop darkens, the panel grows, its frame flashes, and the buttons rise into place one after the other.
#pragma once
#include "game/ui/AnimatedUIScreen.h"

class Button;
class Graphic;

class PauseMenu final : public AnimatedUIScreen {
public:
    void Awake() override;
    void OnShow() override;
    void Describe(Fields& f);

private:
    void OnResumeClicked();
    void OnRestartClicked();
    void OnMainMenuClicked();
    void OnSettingsClicked();

    struct SlidingButton {
        Ref<RectTransform> rect;
        Ref<CanvasGroup> group;
        Vec2 target;                                      // its final position in the panel
    };
    Routine ShowSequence();
    void Place(const SlidingButton& button, float way) const;   // 0: as it starts; 1: as it stands in the end
    Routine AnimateButtonIn(SlidingButton button, float delay);

    Ref<Button> resumeButton, restartButton, mainMenuButton, settingsButton;
    Ref<CanvasGroup> blurCanvasGroup;
    float blurFadeInDuration = 0.2f;
    Ref<RectTransform> panelRoot;                         // default: the part that the screen animates
    float panelShowDuration = 0.25f, panelShowStartScale = 0.9f;
    Curve panelShowCurve = Curve::EaseInOut();
    float buttonsYOffset = 25;                            // how far below its place a button starts
    bool disableLayoutDuringStagger = true;               // false: the buttons don't leave their places in the layout
    bool fallbackToScaleWhenLayoutActive = true;          // then they grow instead
    float buttonsMoveDuration = 0.18f, buttonsStaggerDelay = 0.03f;
    Curve buttonsCurve = Curve::EaseInOut();
    Ref<Graphic> frameGraphic;
    Color flashColor;
    float flashDuration = 0.05f, flashFadeBackDuration = 0.15f;

    Color _frameColor;
    bool _placed = false;                                 // the buttons' targets are known
    std::vector<SlidingButton> _buttons;                  // the buttons in the order in which they come in
};
