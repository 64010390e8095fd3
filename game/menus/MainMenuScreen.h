// Where everything begins: one large button leads to a run, smaller ones to the other screens, and one to coins for an ad.
// A button whose screen doesn't exist stays hidden.
#pragma once
#include "engine/base/curve.h"
#include "game/ui/UIScreen.h"
#include <memory>

class AdPlacementIdSO;
class Button;
class Image;
class MusicTrackSO;
class RewardedAdFlow;
class Text;
struct AdResult;

class MainMenuScreen final : public UIScreen {
public:
    MainMenuScreen();
    ~MainMenuScreen() override;
    RectTransform* CardsTarget() const override;

    void Awake() override;
    void OnShow() override;
    void OnHide(const ScreenArgs& args) override;
    void OnClose(const ScreenArgs& args) override;
    void OnLanguageChanged() override;
    void Describe(Fields& f);

private:
    void OnPlayClicked();
    void OnShopClicked();
    void OnExploitsClicked();
    void OnFutureClicked();
    void OnProfileClicked();
    void OnQuitClicked();
    void OnWatchAdClicked();
    void OnAdResult(const AdResult& ad);
    void UpdateWatchAdButton();
    void UpdateProfileAvatar();

    Routine PlayShowSequence();
    Routine SlideIn(Ref<RectTransform> panel, Vec2 by, float duration, float delay);
    Routine TapToPlayBlink();
    Routine CooldownUpdateLoop();
    void Leave();                                         // stops all animations and puts everything in its place

    Ref<Button> playButton, shopButton, futureButton, profileButton, quitButton, watchAdButton, exploitsButton;
    Ref<MusicTrackSO> menuMusic;
    Ref<AdPlacementIdSO> menuRewardPlacement;             // none: no ad is offered
    Ref<Image> profileAvatarImage;
    Ref<Button> rewardFxAnchorButton;                     // the coins of an ad come from here. Without it, they come from the button that offers the ad

    Ref<Text> tapToPlayText;                              // the text pulses in alpha and size
    float tapBlinkMinAlpha = 0.25f, tapBlinkMaxAlpha = 1, tapBlinkPeriod = 1.6f;
    Curve tapBlinkCurve;
    bool tapBlinkScalePulse = true;
    float tapBlinkScaleAmplitude = 0.07f;

    Ref<RectTransform> avatarPanel, buttonsPanel;         // they come in from the left and from the right
    float slideOffset = 800, slideDuration = 0.5f, buttonsStagger = 0.06f;
    Curve slideCurve;

    Vec3 _tapBaseScale{1, 1, 1};                          // the size around which the text pulses: that of its template
    struct Rest { Ref<RectTransform> panel; Vec2 at; };
    std::vector<Rest> _rests;                             // where the panels and the buttons stand when nothing moves
    std::unique_ptr<RewardedAdFlow> _adFlow;
    struct AdOffer {
        int remaining = -1, cooldown = 0, coins = 0;
        bool Stands() const { return remaining > 0 && cooldown < 1; }   // if true, the offer can't change before an ad is watched
        bool operator==(const AdOffer&) const = default;
    } _offer;                                             // what the button of the offer shows
    bool _arriving = false;
};
