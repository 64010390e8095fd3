#include "game/menus/MainMenuScreen.h"
#include "engine/base/format.h"
#include "engine/base/time.h"
#include "engine/draw/sprite.h"
#include "engine/frame.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/ads/AdPlacementIdSO.h"
#include "game/ads/AdUIHelper.h"
#include "game/ads/AdsManager.h"
#include "game/ads/RewardedAdFlow.h"
#include "game/core/ClockText.h"
#include "game/core/IconTags.h"
#include "game/core/Logger.h"
#include "game/core/MusicTrackSO.h"
#include "game/core/Note.h"
#include "game/core/calls.h"
#include "game/menus/MenuBackdrop.h"
#include "game/profile/CharacterData.h"
#include "game/profile/CharacterVisualsSO.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/ToastManager.h"
#include "game/ui/TopBar.h"
#include "game/ui/UIAnimator.h"
#include "game/ui/UIManager.h"
#include "game/uifx/CurrencyFX.h"

namespace {
constexpr float ShortestBlink = 0.1f, ShortestButtonSlide = 0.25f, ButtonSlidePart = 0.8f;
constexpr Vec2 ButtonSlide{120, 0};                       // the buttons slide by this in addition to their panel
}

COMPONENT(MainMenuScreen)
void MainMenuScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(playButton, shopButton, futureButton, profileButton, quitButton, watchAdButton, exploitsButton, menuMusic, tapToPlayText,
           tapBlinkMinAlpha, tapBlinkMaxAlpha, tapBlinkPeriod, tapBlinkCurve, tapBlinkScalePulse, tapBlinkScaleAmplitude, menuRewardPlacement,
           profileAvatarImage, rewardFxAnchorButton, avatarPanel, buttonsPanel, slideOffset, slideDuration, buttonsStagger, slideCurve);
}

MainMenuScreen::MainMenuScreen() = default;
MainMenuScreen::~MainMenuScreen() = default;

// ---- the life of the screen ----

void MainMenuScreen::Awake() {
    UIScreen::Awake();
    struct Choice { Button* button; void (MainMenuScreen::*click)(); const char* screen; };
    for (Choice c : {Choice{playButton.get(), &MainMenuScreen::OnPlayClicked, nullptr},
                     {shopButton.get(), &MainMenuScreen::OnShopClicked, ScreenNames::Store},
                     {exploitsButton.get(), &MainMenuScreen::OnExploitsClicked, ScreenNames::ExploitInventory},
                     {futureButton.get(), &MainMenuScreen::OnFutureClicked, ScreenNames::InFuture},
                     {profileButton.get(), &MainMenuScreen::OnProfileClicked, ScreenNames::Customization},
                     {quitButton.get(), &MainMenuScreen::OnQuitClicked, nullptr},
                     {watchAdButton.get(), &MainMenuScreen::OnWatchAdClicked, nullptr}}) {
        if (!c.button) continue;
        c.button->onClick.Add(this, c.click);
        if (c.screen) c.button->gameObject->SetActive(UIManager::Instance && UIManager::Instance->HasScreen(c.screen));
    }
    if (tapToPlayText) _tapBaseScale = tapToPlayText->gameObject->LocalScale();
    const bool offersAd = menuRewardPlacement && AdUIHelper::GetStatus(menuRewardPlacement->placementId) != AdStatus::Disabled;
    if (watchAdButton && offersAd) _adFlow = std::make_unique<RewardedAdFlow>(menuRewardPlacement->placementId, watchAdButton.get());
    else if (watchAdButton) watchAdButton->gameObject->SetActive(false);
}

void MainMenuScreen::OnShow() {
    UIScreen::OnShow();
    if (auto* scenery = MenuBackdrop::Instance.get()) scenery->ShowSigns(true);
    UpdateProfileAvatar();
    PlayMusic(menuMusic.get());
    if (_adFlow && AdsManager::Instance) AdsManager::Instance->PrepareRewarded(menuRewardPlacement->placementId);
    Logger::LogInfo("MainMenuScreen shown (rewarded ad load requested)", Tags::UI);

    Leave();                                              // it may be shown again without having been hidden
    _offer = {};                                          // the language may have changed on another screen
    StartRoutine(TapToPlayBlink());
    StartRoutine(PlayShowSequence());
    StartRoutine(CooldownUpdateLoop());
}

void MainMenuScreen::OnHide(const ScreenArgs& args) {
    Leave();
    if (auto* scenery = MenuBackdrop::Instance.get()) scenery->ShowSigns(false);
    if (std::exchange(_arriving, false))                  // the entrance was interrupted before it let the top bar count up: it does once the next screen is there
        if (auto* bar = UIManager::Instance ? UIManager::Instance->GetTopBar() : nullptr) bar->TriggerPostSessionAnimation(slideDuration);
    UIScreen::OnHide(args);
}

void MainMenuScreen::OnClose(const ScreenArgs&) {
    Leave();
    Logger::LogInfo("MainMenuScreen closed", Tags::UI);
}

void MainMenuScreen::Leave() {
    StopAllRoutines();
    if (_adFlow) _adFlow->Reset();
    for (Rest& rest : std::exchange(_rests, {})) if (rest.panel) rest.panel->SetAnchoredPosition(rest.at);
    if (!tapToPlayText) return;
    tapToPlayText->color.a = 1;
    tapToPlayText->gameObject->SetLocalScale(_tapBaseScale);
}

void MainMenuScreen::OnLanguageChanged() {
    UpdateProfileAvatar();
    _offer = {};                                          // so that the button's text is written again
}

RectTransform* MainMenuScreen::CardsTarget() const { return exploitsButton ? RectTransform::Of(exploitsButton->gameObject) : nullptr; }

// ---- its entrance ----

Routine MainMenuScreen::PlayShowSequence() {
    _arriving = true;
    LayoutNow(gameObject);
    auto slide = [this](const Ref<RectTransform>& panel, Vec2 by, float duration, float delay) {
        if (!panel) return;
        _rests.push_back({panel, panel->AnchoredPosition()});
        StartRoutine(SlideIn(panel, by, duration, delay));
    };
    static bool isFirst = true;                           // the first picture of the game already shows the title in its place
    if (!std::exchange(isFirst, false)) slide(avatarPanel, {-std::abs(slideOffset), 0}, slideDuration, 0);
    slide(buttonsPanel, {std::abs(slideOffset), 0}, slideDuration, 0);
    float delay = 0;
    if (buttonsPanel) for (GameObject* child : buttonsPanel->gameObject->Children()) {
        RectTransform* button = child->ActiveSelf() ? RectTransform::Of(child) : nullptr;
        if (!button) continue;
        slide(button, ButtonSlide, std::max(ShortestButtonSlide, ButtonSlidePart * slideDuration), delay);
        delay += buttonsStagger;
    }

    co_await RealSeconds{avatarPanel || buttonsPanel ? slideDuration : 0};
    _arriving = false;
    auto* screens = UIManager::Instance.get();
    if (!screens) co_return;
    if (auto* bar = screens->GetTopBar()) bar->TriggerPostSessionAnimation();
    screens->Prepare(ScreenNames::LevelSelect);           // while the menu stands still
}

Routine MainMenuScreen::SlideIn(Ref<RectTransform> panel, Vec2 by, float duration, float delay) {
    const Vec2 rest = panel->AnchoredPosition();
    panel->SetAnchoredPosition(rest + by);
    if (delay > 0) co_await RealSeconds{delay};
    co_await UIAnimator::AnimateMove(panel, rest + by, rest, duration, {}, &slideCurve);
}

Routine MainMenuScreen::TapToPlayBlink() {
    const float period = std::max(tapBlinkPeriod, ShortestBlink);
    for (float time = 0; tapToPlayText; time = time >= period ? 0 : time + Time::unscaledDeltaTime) {
        float part = Clamp01(time / period), light = tapBlinkCurve.Empty() ? 0.5f - 0.5f * std::cos(2 * Pi * part) : Clamp01(tapBlinkCurve.Evaluate(part));
        tapToPlayText->color.a = Lerp(tapBlinkMinAlpha, tapBlinkMaxAlpha, light);
        if (tapBlinkScalePulse) tapToPlayText->gameObject->SetLocalScale(_tapBaseScale * (1 + (light - 0.5f) * 2 * tapBlinkScaleAmplitude));
        co_await NextFrame();
    }
}

void MainMenuScreen::UpdateProfileAvatar() {
    auto* player = PlayerManager::Instance.get();
    const CharacterData* character = player ? player->GetSelectedCharacterData() : nullptr;
    if (!profileAvatarImage || !character) return;
    const CharacterVisualsSO* visuals = CharacterAssetLoader::Load(character);
    profileAvatarImage->sprite = visuals && visuals->dynamicPoseSprite ? visuals->dynamicPoseSprite : character->icon;
}

// ---- the buttons ----

void MainMenuScreen::OnPlayClicked() {
    Logger::LogInfo("Play clicked -> GameMode", Tags::UI);
    ShowScreen(ScreenNames::GameMode);
}
void MainMenuScreen::OnShopClicked() {
    Logger::LogInfo("Shop clicked", Tags::UI);
    ShowScreen(ScreenNames::Store);
}
void MainMenuScreen::OnExploitsClicked() {
    Logger::LogInfo("Exploits clicked -> ExploitInventory", Tags::UI);
    ShowScreen(ScreenNames::ExploitInventory);
}
void MainMenuScreen::OnFutureClicked() {
    Logger::LogInfo("Infuture clicked", Tags::UI);
    ShowScreen(ScreenNames::InFuture);
}
void MainMenuScreen::OnProfileClicked() {
    Logger::LogInfo("Profile clicked", Tags::UI);
    ShowScreen(ScreenNames::Customization);
}
void MainMenuScreen::OnQuitClicked() {
    Logger::LogInfo("Quit clicked", Tags::UI);
    QuitGame();
}

// ---- coins for an ad ----

Routine MainMenuScreen::CooldownUpdateLoop() {
    while (_adFlow) {
        if (!_offer.Stands()) UpdateWatchAdButton();
        co_await RealSeconds{1};
    }
}

void MainMenuScreen::UpdateWatchAdButton() {
    auto* ads = AdsManager::Instance.get();
    if (!_adFlow || !ads) return;
    const std::string& id = menuRewardPlacement->placementId;
    AdOffer offer{.remaining = ads->GetRemainingAdsToday(id), .cooldown = ads->GetCooldownRemainingSeconds(id)};
    watchAdButton->interactable = offer.remaining > 0 && !_adFlow->IsShowing();
    if (offer.Stands()) offer.coins = ads->GetMenuRewardPreviewCoins(id);
    Text* label = watchAdButton->GetComponentInChildren<Text>();
    if (!label || offer == std::exchange(_offer, offer)) return;

    if (offer.remaining <= 0) label->text = Localize("AD_LIMIT_REACHED", "LIMIT");
    else if (offer.cooldown < 1) label->text = "+" + IconTags::CoinWith(offer.coins, false);
    else label->text = ClockText(offer.cooldown);
}

void MainMenuScreen::OnWatchAdClicked() {
    _adFlow->TryShow([this](const AdResult& ad) { OnAdResult(ad); });
}

// The coins are in the wallet already.
void MainMenuScreen::OnAdResult(const AdResult& ad) {
    UpdateWatchAdButton();
    if (!ad.earned) return;
    if (ad.coins <= 0) return Logger::LogWarning("Ad reward failed (limit reached or config error)", Tags::Ads);
    if (auto* toasts = ToastManager::Instance.get()) toasts->ShowSuccess(Format("{0} +{1}", Localize("AD_REWARD_RECEIVED", "Reward received!"), ad.coins));
    const Button& source = rewardFxAnchorButton ? *rewardFxAnchorButton : *watchAdButton;
    CurrencyFX::PlayCoins(RectTransform::Of(source.gameObject), CurrencyFX::ResolveCoinsTarget(), ad.coins);
    Note(Tags::Ads, "Menu ad reward granted: {0} coins", ad.coins);
}
