// The developer menu: tabs on the left, the rows of one of them in the middle, and on the right the player's state and the log.
// Rows are created whenever their tab is shown. Exceptions of a row's action are logged, and the info text is updated after it.
//
//     AddSectionHeader("WALUTA");
//     AddButton("+1000 Coins", 60, [] { DebugActions::AddCoins(1000); });
#pragma once
#include "engine/base/event.h"
#include "engine/base/format.h"
#include "engine/scene/assets.h"
#include <deque>

class Button;
class GameplayModifierSO;
class Image;
class ModifierDatabaseSO;
class PlayerPhysicsConfigSO;
class PowerUpBaseSO;
class RectTransform;
class Text;
class TextInput;
class TimedPowerUpBaseSO;
class UIScreenTypeSO;

enum class DebugContext { Gameplay, Menu };               // it says whether the menu was opened during a run or outside of one

class DebugScreenDynamic final : public Component {
public:
    DebugContext Context() const { return _context; }
    void SetContext(DebugContext context) { _context = context; }   // has to be called before its first frame
    Event<> OnClosed;

    void TogglePanel();
    void UpdateInfoText();
    void RenderActiveTab();

    // ---- rows: each is added below the last one ----
    void AddSectionHeader(const std::string& text);
    void AddLabel(const std::string& text);
    Text* AddTMPText(const std::string& text);
    Text* AddMultiLineText(const std::string& text, float fontSize);
    void AddLiveText(float fontSize, std::string (*say)());   // `say` is called four times a second
    void AddButton(const std::string& text, float height, std::function<void()> action);
    // Returns nullptr if the menu has no template for it.
    TextInput* AddInput(const std::string& placeholder, const std::string& text, float height, std::function<void(const std::string&)> onEndEdit = nullptr);
    void AddToggle(const std::string& name, bool value, std::function<void(bool)> action);   // shows "true" or "false"
    void AddSlider(float min, float max, float value, std::function<void(float)> action);
    void AddSlider(float min, float max, float value, std::function<std::string(float)> tell, std::function<void(float)> action);   // `tell` formats its value
    void AddDropdown(const std::string& name, std::vector<std::string> options, int chosen, std::function<void(int)> action);

    // ---- editors for the fields that a class's Describe marks as editable ----
    void RenderDebugField(const std::string& label, const Field& field, const void* value, std::function<void(const void*)> setValue);
    void RenderDebugObjectFields(const void* target, const TypeInfo& type);   // writes overrides, and leaves the target alone, which may be nullptr

    static std::optional<int> ParseWhole(const std::string& typed);   // returns nothing if it isn't a whole number

    void Start() override;
    void Update() override;
    void OnDestroy() override;
    void Describe(Fields& f);

private:
    struct Tab {
        const char* label;
        bool inMenu, inGameplay;
        void (DebugScreenDynamic::*render)();
    };
    static const std::vector<Tab> TabDefinitions;
    void AddTabButtons();
    void OnLogMessageReceived(const char* type, const std::string& message);
    void UpdateLogText();
    void ClearLogs();
    void ResetDebugParameters();
    // Both use debug_settings.json.
    void ExportSettings();
    void ImportSettings();
    void ExportLogs();                                    // writes them to debug_logs.txt
    void SafeCall(const std::function<void()>& action);
    void Do(const std::function<void()>& action);         // logs exceptions of the action, and updates the info text
    GameObject* AddControl(const Ref<Template>& prefab, const char* prefabName, const std::string& name, float height = 0);   // nullptr without a template
    GameObject* AddRow(const Template* prefab, const std::string& name, float height = 0);   // with a height of 0, the row is as high as in the template
    Text* AddText(const Template* prefab, const std::string& text);

    // ---- the tabs ----
    void RenderGraczTab();
    void AddNumber(const std::string& placeholder, int value, const std::string& button, void (*set)(int));
    void RenderProgresTab();
    void RenderRozgrywkaTab();
    void RenderDashSection(const PlayerPhysicsConfigSO* physics);
    void RenderCollapseSection();
    void RenderOverride(const std::string& label, std::optional<float>& override, float configured, float min, float max);
    void RenderOverride(const std::string& label, std::optional<bool>& override, bool configured);
    void RenderTrudnoscRytmTab();
    void RenderDifficultyButtons(float height, int (*startScore)());
    void RenderPowerUpyTab();
    void RenderTimedPowerUpEntry(TimedPowerUpBaseSO* powerUp);
    void RenderModyfikatoryTab();
    void RenderModifierSOEntry(GameplayModifierSO* modifier);
    void RenderExploityTab();
    void RenderEkranyTab();
    void RenderScreenTesterEntry(const UIScreenTypeSO& type);
    void OpenScreenForTest(const std::string& id, bool replace);
    void RenderAchievementyTab();
    void RenderAdsUITab();
    Routine SeeThrough();                                 // makes the menu transparent for a moment, to show what is below it
    void RenderAppUpdateTab();
    void RenderSystemTab();

    Ref<GameObject> canvas;
    Ref<RectTransform> tabPanel, leftPanelContent;
    Ref<Text> infoText, logText;
    Ref<Button> clearLogsButton, resetButton, closeButton;
    Ref<Template> tabButtonPrefab, headerPrefab, labelPrefab, multiLinePrefab, buttonPrefab, inputFieldPrefab, togglePrefab, sliderPrefab, dropdownPrefab;
    std::vector<Ref<PowerUpBaseSO>> powerUps;
    Ref<ModifierDatabaseSO> modifierDatabase;             // what the tab MODYFIKATORY offers. Empty: all that the game has
    std::vector<std::string> visibleTabs;                 // their labels. None: all are shown
    bool closeDebugWhenOpeningScreen = true;

    DebugContext _context = DebugContext::Gameplay;
    const Tab* _activeTab = &TabDefinitions.front();
    std::vector<std::pair<const Tab*, Ref<Image>>> _tabButtons;
    struct LiveText { Ref<Text> text; std::string (*say)(); };
    std::vector<LiveText> _liveTexts;
    RoutineHandle _seeThrough;
    float _untilLiveTexts = 0;                            // seconds until they are updated
    std::deque<std::string> logs;                         // the newest line comes last
};
