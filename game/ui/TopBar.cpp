#include "game/ui/TopBar.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/core/CountUp.h"
#include "game/core/EventBus.h"
#include "game/core/Note.h"
#include "game/core/PlayerEvents.h"
#include "game/economy/CurrencyManager.h"
#include "game/economy/PriceFormatter.h"
#include "game/ui/ScreenNames.h"
#include "game/ui/UIManager.h"

namespace {
constexpr Color BaseColor;
constexpr float ShortestCount = 0.01f, TickInterval = 0.08f, PauseAfterRun = 0.3f;   // seconds

std::optional<int> preSessionCoins, preSessionGems;       // these are kept until the counters start from them
}

ASSET(CurrencyDisplayConfigSO)
void CurrencyDisplayConfigSO::Describe(Fields& f) { FIELDS(valueAnimDuration, valueAnimColor); }

COMPONENT(TopBar)
void TopBar::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(goldText, gemsText, settingsButton, screenContextRoot, backButton, screenTitleText, screenSubtitleText, shopButton, currencyConfig,
           countTickSound, enableAnimations, verboseLogging, debounceDelay);
}

template <class... Args> void TopBar::LogVerbose(std::string_view text, const Args&... args) const {
    if (verboseLogging) Note(Tags::UI, "[TopBar] " + std::string(text), args...);
}

// ---- the life of the screen ----

void TopBar::Awake() {
    AnimatedUIScreen::Awake();
    if (settingsButton) settingsButton->onClick.Add(this, &TopBar::OnSettingsClicked);
    if (shopButton) shopButton->onClick.Add(this, &TopBar::OnShopClicked);
    if (backButton) backButton->onClick.Add(this, &TopBar::OnBackClicked);
}

void TopBar::OnEnable() {
    EventBus::Instance().Subscribe(_heard, this, &TopBar::OnPlayerCurrencyChanged);
    LogVerbose("Subscribed currency events (token)");
    ShowWallet();
    Register();
}

// The screen manager then applies the context of the active screen.
void TopBar::Register() { if (auto* screens = UIManager::Instance.get()) screens->RegisterTopBar(this); }

void TopBar::OnShow() {
    AnimatedUIScreen::OnShow();
    if (auto* screens = UIManager::Instance.get()) {      // a button without its screen is hidden
        if (settingsButton) settingsButton->gameObject->SetActive(screens->HasScreen(ScreenNames::Settings));
    }
    ShowWallet();
    if (!CurrencyManager::OfPlayer) return ClearPreSessionValuesStatic();
    _coins.shown = preSessionCoins.value_or(_coins.target);
    _gems.shown = preSessionGems.value_or(_gems.target);
    if (preSessionCoins || preSessionGems)
        LogVerbose("Prepared for animation: coins {0} ? {1}, gems {2} ? {3}", _coins.shown, _coins.target, _gems.shown, _gems.target);
    Show(_coins, _coins.shown);
    Show(_gems, _gems.shown);
}

void TopBar::OnDisable() {
    AnimatedUIScreen::OnDisable();
    _heard.Clear();
    LogVerbose("Unsubscribed currency events (token disposed)");
    StopCounting();
}

void TopBar::OnClose(const ScreenArgs& args) {
    AnimatedUIScreen::OnClose(args);
    _heard.Clear();
    StopCounting();
}

// ---- around a run ----

void TopBar::StorePreSessionValuesStatic() {
    if (auto* wallet = CurrencyManager::OfPlayer.get()) preSessionCoins = wallet->Coins(), preSessionGems = wallet->Gems();
}

void TopBar::StorePreSessionValues() const {
    StorePreSessionValuesStatic();
    LogVerbose("Stored pre-session: coins={0}, gems={1}", preSessionCoins.value_or(0), preSessionGems.value_or(0));
}

void TopBar::ClearPreSessionValuesStatic() { preSessionCoins = preSessionGems = {}; }

void TopBar::TriggerPostSessionAnimation(float delay) {
    if (!preSessionCoins && !preSessionGems) return;
    ClearPreSessionValuesStatic();
    if (!enableAnimations) return CommitTargets();
    StopRoutine(_soon);
    _soon = StartRoutine(CountSoon(delay + PauseAfterRun));
}

void TopBar::AnimateFromValues(int fromCoins, int fromGems) {
    if (!CurrencyManager::OfPlayer) return;
    StopCounting();
    ReadWallet();
    Show(_coins, _coins.shown = fromCoins);
    Show(_gems, _gems.shown = fromGems);
    if (enableAnimations) Count(); else CommitTargets();
}

// ---- the counters ----

void TopBar::ReadWallet() {
    auto* wallet = CurrencyManager::OfPlayer.get();
    _coins.target = wallet ? wallet->Coins() : 0;
    _gems.target = wallet ? wallet->Gems() : 0;
}

void TopBar::ShowWallet() {
    StopCounting();
    ReadWallet();
    CommitTargets();
}

void TopBar::CommitTargets() {
    for (Counter* c : {&_coins, &_gems}) Show(*c, c->shown = c->target);
}

void TopBar::StopCounting() {
    for (RoutineHandle* routine : {&_soon, &_coins.counting, &_gems.counting}) StopRoutine(*routine);
}

void TopBar::OnPlayerCurrencyChanged(const PlayerEvents::PlayerCurrencyChangedEvent& change) {
    if (CurrencyManager::OfPlayer) ReadWallet();
    else _coins.target = change.Coins, _gems.target = change.Gems;
    LogVerbose("Evt coins={0} gems={1} (authoritative: {2}/{3})", change.Coins, change.Gems, _coins.target, _gems.target);
    if (!enableAnimations) CommitTargets();
    else if (!_soon) _soon = StartRoutine(CountSoon(debounceDelay));
}

Routine TopBar::CountSoon(float delay) {
    co_await RealSeconds{delay};
    Count();
}

void TopBar::Count() {
    for (Counter* c : {&_coins, &_gems}) {
        StopRoutine(c->counting);                         // it may be on its way to an amount that no longer holds
        if (c->target == c->shown) Show(*c, c->shown); else StartCount(*c);
    }
}

void TopBar::StartCount(Counter& counter) {
    const int from = counter.shown, to = counter.target;  // a later change begins anew from what is shown then
    if (!currencyConfig) return Show(counter, counter.shown = to);
    auto show = [=, this, &counter](float part) {
        Show(counter, counter.shown = RoundHalfEven(Lerp(float(from), float(to), part)));
        if (part >= 1) Show(counter, counter.shown = to);
        else if (counter.label) counter.label->color = Lerp(BaseColor, currencyConfig->valueAnimColor, part);
        return true;
    };
    counter.counting = StartRoutine(CountUp(std::max(ShortestCount, currencyConfig->valueAnimDuration), Evenly(), countTickSound, TickInterval, show));
}

void TopBar::Show(const Counter& counter, int value) const {
    if (!counter.label) return;
    counter.label->text = FormatCurrency(GameManager::Content().GetCurrency(counter.id), value);
    counter.label->color = BaseColor;
}

std::string TopBar::FormatCurrency(const CurrencyTypeSO* type, int value) {
    return type ? PriceFormatter::FormatWith(type, value) : std::to_string(value);
}

RectTransform* TopBar::GetGoldTextRect() const { return goldText ? goldText->Transform() : nullptr; }
RectTransform* TopBar::GetGemsTextRect() const { return gemsText ? gemsText->Transform() : nullptr; }

// ---- the title of the active screen ----

void TopBar::ApplyScreenContext(const TopBarScreenContext& c) {
    if (auto* screens = UIManager::Instance.get(); screens && shopButton)   // hidden while the store is open
        shopButton->gameObject->SetActive(screens->HasScreen(ScreenNames::Store) && !screens->IsScreenOnTop(ScreenNames::Store));
    if (screenContextRoot) screenContextRoot->SetActive(c.showContext);
    if (backButton) backButton->gameObject->SetActive(c.showContext && c.showBackButton);
    if (!c.showContext) return;
    SetText(screenTitleText, LocalizeOr(c.titleKey, c.fallbackTitle));
    if (!screenSubtitleText) return;
    screenSubtitleText->text = LocalizeOr(c.subtitleKey, c.fallbackSubtitle);
    screenSubtitleText->gameObject->SetActive(!screenSubtitleText->text.empty());
}

void TopBar::OnBackClicked() { if (UIManager::Instance) UIManager::Instance->Back(); }
void TopBar::OnSettingsClicked() { if (UIManager::Instance) UIManager::Instance->ShowDialog(ScreenNames::Settings); }
void TopBar::OnShopClicked() { ShowScreen(ScreenNames::Store); }
