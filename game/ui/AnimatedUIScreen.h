// A screen that opens and closes with an animation.
#pragma once
#include "game/ui/UIAnimationSettings.h"
#include "game/ui/UIScreen.h"

class RectTransform;

class IAnimatedScreen {
public:
    virtual ~IAnimatedScreen() = default;
    virtual void ApplyAnimationConfig(PanelAnimationConfigSO* config) = 0;
    virtual void PlayShowAnimationIfConfigured() = 0;
    virtual void HideWithAnimation(std::function<void()> onComplete, const ScreenArgs& args) = 0;
};

class AnimatedUIScreen : public UIScreen, public IAnimatedScreen {
public:
    Ref<RectTransform> panelRect;                         // the part that moves. Without it, the whole screen does
    Ref<PanelAnimationConfigSO> animationConfig;

    void ApplyAnimationConfig(PanelAnimationConfigSO* config) override { animationConfig = config; }
    void PlayShowAnimationIfConfigured() override;
    // A hide always completes: with its animation, or at once when the screen is deactivated. Only showing the screen again cancels it,
    // and then `onComplete` isn't called.
    void HideWithAnimation(std::function<void()> onComplete, const ScreenArgs& args) override;

    void Awake() override;                                // a class that overrides these three calls them
    void OnShow() override;
    void OnDisable() override;
    void Describe(Fields& f);
protected:
    static constexpr float BetweenTaps = 0.6f;            // seconds in which the buttons come in after a tap that skipped an animation: some go on tapping
    static constexpr float InvitationScale = 1.06f, InvitationDuration = 0.3f;   // punch of the main button below a result
    virtual void OnShowCompleted() {}                     // the show animation has ended, or there is none
    virtual void OnHideCompleted() {}
    float customDuration = 0;                             // seconds, instead of its animations' own; 0: their own
    float unseenTime = 0;                                 // seconds of real time before the show animation, in which one sees only what is below
private:
    Routine Show();
    Routine Hide();
    Routine PlayAnimation(const UIAnimationSettings* settings);
    void FinishHide();
    void PutBack();                                       // after a hide: the panel is as before its first animation

    Ref<RectTransform> animTarget;
    RoutineHandle animCoroutine;
    bool _hiding = false;
    Vec3 _usualScale;                                     // those of the panel in its template
    Vec2 _usualPlace;
    std::function<void()> _onHidden;
    ScreenArgs _hideArgs;
};
