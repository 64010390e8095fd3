// The strip at the top of the menus: coins and gems, the title of the active screen, the way back from it, settings and store.
//
// Its counters follow the player's wallet. After a run they first show the old amounts, and count up when the main menu starts that.
#pragma once
#include "engine/base/event.h"
#include "game/core/SoundEventSO.h"
#include "game/ui/AnimatedUIScreen.h"
#include "game/ui/UIScreenTypeSO.h"

class Button;
class CurrencyTypeSO;
class Text;
namespace PlayerEvents { struct PlayerCurrencyChangedEvent; }

class CurrencyDisplayConfigSO final : public Asset {
public:
    float valueAnimDuration = 0.3f;                       // seconds that a counter counts
    Color valueAnimColor{1, 0.92156863f, 0.015686275f, 1};   // the colour of a counter's text while it counts
    void Describe(Fields& f);
};

class TopBar final : public AnimatedUIScreen {
public:
    void ApplyScreenContext(const TopBarScreenContext& context);
    void ClearScreenContext() { ApplyScreenContext(TopBarScreenContext::Hidden); }
    RectTransform* GetGoldTextRect() const;               // may be nullptr
    RectTransform* GetGemsTextRect() const;

    // ---- around a run ----
    static void StorePreSessionValuesStatic();            // called before a run starts
    void StorePreSessionValues() const;                   // the same, with a line in the log
    static void ClearPreSessionValuesStatic();
    void TriggerPostSessionAnimation(float delay = 0);    // called by the main menu once it is shown, or left before that
    void AnimateFromValues(int fromCoins, int fromGems);

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnShow() override;
    void OnClose(const ScreenArgs& args) override;
    void OnLanguageChanged() override { Register(); }
    void Describe(Fields& f);
private:
    void Register();
    void ShowWallet();                                    // shows the amounts without counting
    struct Counter {
        const char* id;
        Ref<Text>& label;
        int shown = 0, target = 0;                        // shown: where the next count begins
        RoutineHandle counting;
    };
    void OnPlayerCurrencyChanged(const PlayerEvents::PlayerCurrencyChangedEvent& change);
    void ReadWallet();                                    // into the targets
    void CommitTargets();
    void StopCounting();
    Routine CountSoon(float delay);
    void Count();                                         // starts each counter that hasn't reached its target
    void StartCount(Counter& counter);
    void Show(const Counter& counter, int value) const;
    static std::string FormatCurrency(const CurrencyTypeSO* type, int value);
    template <class... Args> void LogVerbose(std::string_view text, const Args&... args) const;
    void OnBackClicked();
    void OnSettingsClicked();
    void OnShopClicked();

    Ref<Text> goldText, gemsText, screenTitleText, screenSubtitleText;
    Ref<GameObject> screenContextRoot;
    Ref<Button> backButton, settingsButton, shopButton;
    Ref<CurrencyDisplayConfigSO> currencyConfig;          // none: the counters change at once
    Ref<SoundEventSO> countTickSound;
    bool enableAnimations = true, verboseLogging = false;
    float debounceDelay = 0.06f;                          // changes within this time are counted together

    Counter _coins{"coin", goldText}, _gems{"gem", gemsText};
    RoutineHandle _soon;
    Subscriptions _heard;
};
