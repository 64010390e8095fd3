#include "game/debug/DebugScreenDynamic.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/storage/storage.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "game/core/DebugModifier.h"
#include "game/core/IRun.h"
#include "game/core/Logger.h"
#include "game/debug/DebugActions.h"
#include "game/debug/RowHandler.h"
#include "game/modifiers/GameplayModifierSO.h"
#include "game/powerups/PowerUpBaseSO.h"

static constexpr size_t MaxLogEntries = 128, ShownLogEntries = 3;
static constexpr float LiveTextPause = 0.25f;             // seconds, also while the game stands still
static constexpr float SeeThroughAlpha = 0.15f, SeeThroughTime = 3;   // seconds
static constexpr Color ActiveTab{1, 0.92f, 0.3f, 1}, OtherTab{0.85f, 0.85f, 0.85f, 1};
static constexpr const char *SettingsFile = "debug_settings.json", *LogsFile = "debug_logs.txt";

COMPONENT(DebugScreenDynamic)
void DebugScreenDynamic::Describe(Fields& f) {
    FIELDS(canvas, tabPanel, leftPanelContent, infoText, logText, clearLogsButton, resetButton, closeButton, tabButtonPrefab, headerPrefab, labelPrefab,
           multiLinePrefab, buttonPrefab, inputFieldPrefab, togglePrefab, sliderPrefab, dropdownPrefab, powerUps, modifierDatabase,
           visibleTabs, closeDebugWhenOpeningScreen);
}

const std::vector<DebugScreenDynamic::Tab> DebugScreenDynamic::TabDefinitions = {   // label, shown in menus, shown in runs
    {"GRACZ", true, true, &DebugScreenDynamic::RenderGraczTab},
    {"PROGRES", true, false, &DebugScreenDynamic::RenderProgresTab},
    {"ROZGRYWKA", false, true, &DebugScreenDynamic::RenderRozgrywkaTab},
    {"TRUDNOŚĆ", false, true, &DebugScreenDynamic::RenderTrudnoscRytmTab},
    {"POWER-UPY", false, true, &DebugScreenDynamic::RenderPowerUpyTab},
    {"MODYFIKATORY", false, true, &DebugScreenDynamic::RenderModyfikatoryTab},
    {"EXPLOITY", true, true, &DebugScreenDynamic::RenderExploityTab},
    {"EKRANY", true, true, &DebugScreenDynamic::RenderEkranyTab},
    {"ACHIEVEMENTY", true, true, &DebugScreenDynamic::RenderAchievementyTab},
    {"ADS/UI", true, true, &DebugScreenDynamic::RenderAdsUITab},
    {"AKTUALIZACJA", true, true, &DebugScreenDynamic::RenderAppUpdateTab},
    {"SYSTEM", true, true, &DebugScreenDynamic::RenderSystemTab},
};

// ---- opening and closing ----

void DebugScreenDynamic::Start() {
    clearLogsButton->onClick.Add(this, &DebugScreenDynamic::ClearLogs);
    resetButton->onClick.Add(this, &DebugScreenDynamic::ResetDebugParameters);
    closeButton->onClick.Add(this, &DebugScreenDynamic::TogglePanel);
    AddTabButtons();
    RenderActiveTab();
    UpdateInfoText();

    static Ref<DebugScreenDynamic> listening;
    listening = this;
    SetLogListener([](LogKind kind, const std::string& message) {
        if (listening) listening->OnLogMessageReceived(kind == LogKind::Error ? "Error" : kind == LogKind::Warning ? "Warning" : "Log", message);
        return false;
    });
}

void DebugScreenDynamic::OnDestroy() { SetLogListener(nullptr); }

void DebugScreenDynamic::TogglePanel() {
    canvas->SetActive(!canvas->ActiveSelf());
    if (!canvas->ActiveSelf()) OnClosed();
}

Routine DebugScreenDynamic::SeeThrough() {
    canvas->GetComponent<CanvasGroup>()->alpha = SeeThroughAlpha;
    co_await RealSeconds(SeeThroughTime);
    canvas->GetComponent<CanvasGroup>()->alpha = 1;
}

void DebugScreenDynamic::SafeCall(const std::function<void()>& action) {
    try { if (action) action(); }
    catch (const std::exception& e) { Logger::LogError(TypeName(typeid(e).name()) + ": " + e.what(), Tags::Debug); }
}

void DebugScreenDynamic::Do(const std::function<void()>& action) {
    SafeCall(action);
    UpdateInfoText();
}

// ---- tabs ----

void DebugScreenDynamic::AddTabButtons() {
    if (!tabPanel || !tabButtonPrefab) return Logger::LogError("[DebugScreen] TabPanel or tabButtonPrefab not assigned!");
    for (const Tab& tab : TabDefinitions) {
        const bool isVisible = visibleTabs.empty() || std::ranges::find(visibleTabs, tab.label) != visibleTabs.end();
        if (!isVisible || !(_context == DebugContext::Menu ? tab.inMenu : tab.inGameplay)) continue;
        GameObject* button = Instantiate(tabButtonPrefab.get(), tabPanel->gameObject);
        button->name = std::string(tab.label) + "TabBtn";
        SetText(button->GetComponentInChildren<Text>(), tab.label);
        KeepHandler(button, button->GetComponent<Button>()->onClick, std::function([this, &tab] {
            _activeTab = &tab;
            RenderActiveTab();
            leftPanelContent->SetAnchoredPosition({});    // from its top
        }));
        _tabButtons.push_back({&tab, button->GetComponent<Image>()});
    }
    if (!_tabButtons.empty()) _activeTab = _tabButtons.front().first;
}

void DebugScreenDynamic::RenderActiveTab() {
    DestroyChildren(leftPanelContent->gameObject);
    for (auto& [tab, image] : _tabButtons) if (image) image->color = tab == _activeTab ? ActiveTab : OtherTab;
    (this->*_activeTab->render)();
}

// ---- texts that update themselves ----

void DebugScreenDynamic::Update() {
    if (logText) LayoutNow(logText->gameObject);          // its ScrollArea, which moves it next, needs the height of new lines
    _untilLiveTexts -= Time::unscaledDeltaTime;
    if (_untilLiveTexts > 0) return;
    _untilLiveTexts = LiveTextPause;
    std::erase_if(_liveTexts, [](auto& live) { return !live.text; });   // their tab was closed
    for (auto& live : _liveTexts) live.text->text = live.say();
    UpdateInfoText();
}

void DebugScreenDynamic::UpdateInfoText() { SetText(infoText, DebugActions::GetDebugInfo()); }   // there is no infoText after the button that closes the menu

void DebugScreenDynamic::OnLogMessageReceived(const char* type, const std::string& message) {
    if (logs.size() == MaxLogEntries) logs.pop_front();
    logs.push_back(Format("[{0}] {1}", type, message));
    UpdateLogText();
}

static std::string JoinLines(auto first, auto last) {
    std::string all;
    for (auto line = first; line != last; ++line) (all += line == first ? "" : "\n") += *line;
    return all;
}

void DebugScreenDynamic::UpdateLogText() { SetText(logText, JoinLines(logs.end() - long(std::min(logs.size(), ShownLogEntries)), logs.end())); }

void DebugScreenDynamic::ClearLogs() {
    logs.clear();
    UpdateLogText();
}

// ---- files ----

void DebugScreenDynamic::ResetDebugParameters() {
    DebugModifier::Instance().ResetAll();
    IRun::RandomSeed.reset();
    RenderActiveTab();
}

static std::string PathOf(const char* file) { return DataFolder() + "/" + file; }

void DebugScreenDynamic::ExportSettings() {
    const std::string text = DebugModifier::Instance().ToJson();
    if (WriteTextFile(SettingsFile, text))
        Logger::LogInfo("[DebugMenu] Ustawienia debug eksportowane do " + PathOf(SettingsFile) + "\nZawartość:\n" + text);
    else Logger::LogError(Format("[DebugMenu] Błąd eksportu ustawień debug do {0}: {1}", PathOf(SettingsFile), "the file can't be written"));
}

void DebugScreenDynamic::ImportSettings() {
    auto text = ReadTextFile(SettingsFile);
    if (!text) return Logger::LogWarning("[DebugMenu] Plik ustawień nie istnieje: " + PathOf(SettingsFile));
    Logger::LogInfo("[DebugMenu] Importuję ustawienia debug z " + PathOf(SettingsFile) + "\nZawartość:\n" + *text);
    try { DebugModifier::Instance().FromJson(*text); }
    catch (const std::exception& e) {
        return Logger::LogError(Format("[DebugMenu] Błąd importu ustawień debug z {0}: {1}", PathOf(SettingsFile), e.what()));
    }
    RenderActiveTab();
    Logger::LogInfo("[DebugMenu] Ustawienia debug zaimportowane.");
}

void DebugScreenDynamic::ExportLogs() {
    if (WriteTextFile(LogsFile, JoinLines(logs.begin(), logs.end()))) Logger::LogInfo("Logi eksportowane do " + PathOf(LogsFile));
    else Logger::LogError(PathOf(LogsFile) + " can't be written");
}
