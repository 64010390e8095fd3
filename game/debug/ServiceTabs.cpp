// EKRANY, ACHIEVEMENTY, ADS/UI, AKTUALIZACJA and SYSTEM: screens, achievements, ads, updates and files.
#include "game/achievements/AchievementManager.h"
#include "game/ads/AdsManager.h"
#include "game/core/IGamesService.h"
#include "game/core/Note.h"
#include "game/core/ServiceLocator.h"
#include "game/debug/DebugActions.h"
#include "game/debug/DebugScreenDynamic.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIScreen.h"

// ---- EKRANY ----

static UIManager& Screens() { return *UIManager::Instance; }

void DebugScreenDynamic::RenderEkranyTab() {
    AddSectionHeader("TEST EKRANÓW UI");
    if (!UIManager::Instance) return AddLabel("UIManager niedostępny.");
    AddLabel("Zamknij debug po otwarciu");
    AddToggle("Zamknij debug po otwarciu", closeDebugWhenOpeningScreen, [this](bool on) { closeDebugWhenOpeningScreen = on; });
    AddLabel("Aktywny: " + (Screens().GetActiveScreen() ? Screens().GetActiveScreen()->Id : "brak"));
    AddLabel(Format("Screens: {0} | Dialogs: {1}", Screens().GetOpenScreensCount(), Screens().GetOpenDialogsCount()));
    AddButton("Back", 60, [] { Screens().Back(); });
    AddButton("Close Top Dialog", 60, [] { Screens().CloseTopDialog(); });
    AddButton("HideAll", 60, [this] { Screens().HideAll(); RenderActiveTab(); });

    std::vector<UIScreenTypeSO*> types;
    for (auto& type : Screens().GetConfiguredScreenTypes()) if (type) types.push_back(type.get());
    if (types.empty()) return AddLabel("Brak ekranów w konfiguracji UIManagera.");
    std::ranges::sort(types, {}, [](auto* type) { return std::pair(EnumName(type->group), type->id); });
    const UIScreenTypeSO* last = nullptr;
    for (auto* type : types) {
        if (!last || last->group != type->group) AddSectionHeader(ToUpper(EnumName(type->group)));
        RenderScreenTesterEntry(*type);
        last = type;
    }
}

void DebugScreenDynamic::RenderScreenTesterEntry(const UIScreenTypeSO& type) {
    const std::string id = type.id;
    const bool open = Screens().IsScreenActive(id) && !Screens().IsClosing(Screens().GetScreen<UIScreen>(id));
    AddButton(id + (open ? " [OPEN]" : ""), 60, [=, this] { OpenScreenForTest(id, false); });
    AddButton("Replace: " + id, 48, [=, this] { OpenScreenForTest(id, true); });
    if (open) AddButton("Hide: " + id, 48, [=, this] { Screens().Hide(id); RenderActiveTab(); });
}

void DebugScreenDynamic::OpenScreenForTest(const std::string& id, bool replace) {
    if (replace) Screens().Replace(id); else Screens().Show(id);
    if (closeDebugWhenOpeningScreen) TogglePanel(); else RenderActiveTab();
}

// ---- ACHIEVEMENTY ----

void DebugScreenDynamic::RenderAchievementyTab() {
    AddSectionHeader("ACHIEVEMENTY");
    auto* achievements = AchievementManager::Instance.get();
    auto* player = PlayerManager::Instance.get();
    const auto all = achievements ? achievements->Definitions() : std::vector<AchievementDefinitionSO*>();
    if (all.empty()) return AddLabel("Brak AchievementManager lub definicji.");
    auto addButton = [this](const std::string& text, std::function<void()> action) { AddButton(text, 60, [=, this] { action(); RenderActiveTab(); }); };

    addButton("Reset All Achievements", [=] { for (auto* each : all) if (player) player->ResetAchievement(each->id); });
    AddSectionHeader("GOOGLE PLAY GAMES");
    auto* games = ServiceLocator::Get<IGamesService>();
    const bool signedIn = games && games->IsSignedIn();
    AddLabel(std::string("GPG: ") + (signedIn ? "[OK] Zalogowany" : "[X] Niezalogowany"));
    if (games && !signedIn) AddButton("Sign In (manual)", 60, [=, this] {
        games->SignIn(true).Then(this, [this](GamesStatus status) {
            Note(Tags::Debug, "[DebugMenu] GPG ManuallyAuthenticate result: {0}", EnumName(status));
            RenderActiveTab();
        });
    });
    addButton("Evaluate All", [=] { achievements->EvaluateAll(); });
    addButton("Sync to GPG", [=] { achievements->SyncCompletedToGPG(); });

    AddSectionHeader("LISTA");
    for (auto* each : all) {
        const bool completed = player && player->IsAchievementCompleted(each->id);
        addButton(each->id + "  [" + (completed ? "OK" : Format("{0:F0}%", achievements->GetProgress(each) * 100)) + "]", [=] {
            if (!player) return;
            if (completed) player->ResetAchievement(each->id); else player->CompleteAchievement(each->id);
        });
    }
}

// ---- ADS/UI, AKTUALIZACJA ----

void DebugScreenDynamic::RenderAdsUITab() {
    AddSectionHeader("REKLAMY");
    auto addTest = [this](const char* text, float height, std::function<void()> action) {
        AddButton(text, height, [=, this] {
            action();
            StopRoutine(_seeThrough);
            _seeThrough = StartRoutine(SeeThrough());
        });
    };
    addTest("Reset Ad Limits", 80, DebugActions::ResetAdLimits);
    addTest("Test Ad Overlay (3s)", 80, [this] { DebugActions::TestAdOverlay(this); });
    AddSectionHeader("TOASTY");
    addTest("Toast Success", 60, DebugActions::TestToastSuccess);
    addTest("Toast Error", 60, DebugActions::TestToastError);
    addTest("Toast Warning", 60, DebugActions::TestToastWarning);
    AddSectionHeader("INFO REKLAM");
    AddMultiLineText(AdsManager::Instance ? AdsManager::Instance->GetDebugInfo() : "AdsManager not available.", 20);
}

void DebugScreenDynamic::RenderAppUpdateTab() {
    AddSectionHeader("AKTUALIZACJA APLIKACJI");
    AddButton("Sprawdź aktualizację", 80, DebugActions::CheckForUpdate);
    AddSectionHeader("INFO AKTUALIZACJI");
    AddMultiLineText(DebugActions::GetAppUpdateInfo(), 20);
    AddSectionHeader("INSTRUKCJA");
    AddMultiLineText("1. Aktualizacja działa tylko na urządzeniach Android\n"
                     "2. Aplikacja musi być zainstalowana z Google Play\n"
                     "3. W Google Play Console musi być nowsza wersja\n"
                     "4. Tryb 'Immediate' wymusza restart i instalację\n"
                     "5. Na komputerze odpowiedź to zawsze 'Not available'", 20);
}

// ---- SYSTEM ----

void DebugScreenDynamic::RenderSystemTab() {
    AddSectionHeader("SYSTEM");
    AddButton("Reset debug menu", 80, [this] { ResetDebugParameters(); });
    AddButton("Eksportuj ustawienia", 80, [this] { ExportSettings(); });
    AddButton("Importuj ustawienia", 80, [this] { ImportSettings(); });
    AddButton("Eksportuj logi", 80, [this] { ExportLogs(); });
    AddButton("Force Crash", 80, DebugActions::ForceCrash);
}
