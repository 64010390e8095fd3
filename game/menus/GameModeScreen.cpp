#include "game/menus/GameModeScreen.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "game/GameContentCatalogSO.h"
#include "game/GameManager.h"
#include "game/achievements/AchievementManager.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/core/Logger.h"
#include "game/core/calls.h"
#include "game/menus/GameModeDefinitionSO.h"
#include "game/menus/ModeCard.h"
#include "game/menus/StartRun.h"
#include "game/profile/PlayerData.h"
#include "game/profile/PlayerManager.h"
#include "game/ui/AdvancedCarousel.h"
#include "game/ui/ScreenNames.h"

static constexpr float SecondTap = 0.1f;                  // seconds after the screen has come

COMPONENT(GameModeScreen)
void GameModeScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(modeDefinitions, modeCardPrefab, newModeCardPrefab, cardContainer, carousel, defaultStartIndex, headerTitleText, confirmButton, confirmButtonText,
           headerKey, playKey, chooseLevelKey, lockedKey, noModesKey, cardStagger);
    SHOW(_centeredIndex);
}

void GameModeScreen::Awake() {
    AnimatedUIScreen::Awake();
    if (confirmButton) confirmButton->onClick.Add(this, &GameModeScreen::OnConfirmClicked);
    if (carousel) carousel->OnCenteredChanged.Add(this, &GameModeScreen::OnCarouselCenteredChanged);
}

void GameModeScreen::OnShow() {
    const int chosen = _centeredIndex;
    AnimatedUIScreen::OnShow();                           // the carousel begins with its first card again
    _centeredIndex = chosen;
    ShowCards();
}

// The second of two quick taps on the menu's button would confirm a mode before the player has seen it.
Routine GameModeScreen::PassOverSecondTap() {
    SetTouchable(false);
    co_await RealSeconds(SecondTap);
    SetTouchable(true);
}

void GameModeScreen::ShowCards() {
    BuildCards();
    for (size_t i = 0; i < cards.size(); i++) cards[i]->PlayEntrance(cardStagger * float(i));
    OnCarouselCenteredChanged(_centeredIndex);
}

bool GameModeScreen::IsEndlessUnlocked() {
    auto* player = PlayerManager::Instance.get();
    return player && player->GetTotalLevelCount() > 0 && player->UnlockedLevelCount() >= player->GetTotalLevelCount();
}
static bool IsLocked(const GameModeDefinitionSO& definition) {
    return definition.requiresUnlock && definition.mode == GameMode::Endless && !GameModeScreen::IsEndlessUnlocked();
}

// ---- the cards ----

void GameModeScreen::ClearCards() {
    for (auto& card : cards) if (card) Destroy(card->gameObject);
    cards.clear();
    _visibleDefinitions.clear();
}

void GameModeScreen::BuildCards() {
    const int chosen = _centeredIndex < 0 ? defaultStartIndex : _centeredIndex;   // the player comes back, for instance from the store
    ClearCards();
    _centeredIndex = -1;
    if (modeCardPrefab && carousel) for (auto& definition : modeDefinitions) if (definition) MakeCard(*definition);
    if (!cards.empty()) {
        carousel->Rebuild();                              // raises OnCarouselCenteredChanged for the first card, which isn't the player's choice
        _centeredIndex = Clamp(chosen, 0, int(cards.size()) - 1);
        carousel->SetSelectedImmediate(_centeredIndex);
    }
    SetText(headerTitleText, LocalizeOr(headerKey, "Select Mode"));
}

static float MaxOf(const ModeStatDisplaySO& display) {
    switch (display.maxSource) {
        case StatMaxSource::LevelCount: return float(GameManager::Content().LevelCount());
        case StatMaxSource::TotalModifiers: return float(GameManager::Content().ModifierCount());
        default: return display.maxValue;
    }
}

static std::vector<ModeStatData> StatsOf(const GameModeDefinitionSO& definition, const PlayerManager& player) {
    std::vector<ModeStatData> stats;
    const ModeStatsEntry* entry = player.GetModeStats(definition.mode);
    for (auto& display : definition.statsToDisplay) {
        if (!display) continue;
        const float raw = entry ? entry->GetValue(display->stat) : 0, max = MaxOf(*display);
        stats.push_back({.Label = LocalizeOr(display->labelKey, display->labelKey), .Value = GameModeScreen::FormatStatValue(raw, max, *display),
                         .FillAmount = display->showProgressBar && max > 0 ? Clamp01(raw / max) : -1, .Icon = display->icon});
    }
    return stats;
}

void GameModeScreen::MakeCard(GameModeDefinitionSO& definition) {
    if (definition.statsToDisplay.empty())
        return Logger::LogWarning(Format("[GameModeScreen] Mode '{0}' has no statsToDisplay configured. Skipping card (legacy fallback removed).",
                                         EnumName(definition.mode)), Tags::UI);
    auto* player = PlayerManager::Instance.get();
    const bool isNew = player && !player->GetModeStats(definition.mode);
    const Template* look = isNew && newModeCardPrefab ? newModeCardPrefab.get() : modeCardPrefab.get();
    auto card = Instantiate(look, cardContainer ? cardContainer.get() : carousel->gameObject)->GetComponent<ModeCard>();
    card->Setup(LocalizeOr(definition.nameKey, EnumName(definition.mode)), LocalizeOr(definition.descriptionKey, ""), definition.icon,
                LocalizeOr(definition.lockedReasonKey, ""), !IsLocked(definition));

    if (player) card->SetStats(StatsOf(definition, *player));
    auto* achievements = AchievementManager::Instance ? AchievementManager::Instance->Database() : nullptr;
    auto* goals = achievements ? achievements->GetAchievements(definition.mode) : nullptr;
    card->SetAchievementDetails(goals ? *goals : AchievementDatabaseSO::List(), [player](const std::string& id) { return player && player->IsAchievementCompleted(id); });
    card->SetBadge(definition.badge.get());
    card->ApplyPalette(definition.palette.get());
    cards.push_back(card);
    _visibleDefinitions.push_back(&definition);
}

static std::string FormatPlayTime(float time) {
    if (time <= 0) return "—";
    const int seconds = int(std::min(time, 1e9f));
    return seconds < 3600 ? Format("{0}m {1:D2}s", seconds / 60, seconds % 60) : Format("{0}h {1:D2}m", seconds / 3600, seconds % 3600 / 60);
}

std::string GameModeScreen::FormatStatValue(float raw, float max, const ModeStatDisplaySO& display) {
    auto whole = [](float value) { return int(std::floor(value)); };
    switch (display.format) {
        case StatDisplayFormat::Number: return std::to_string(whole(raw));
        case StatDisplayFormat::ProgressFraction: return Format("{0}/{1}", whole(raw), whole(max));
        case StatDisplayFormat::Distance: return raw <= 0 ? "—" : Format("{0:F0}{1}", raw, display.valueSuffix.empty() ? "m" : display.valueSuffix);
        case StatDisplayFormat::Time: return FormatPlayTime(raw);
    }
    return Format("{0}", raw);
}

// ---- the one in the middle ----

void GameModeScreen::OnCarouselCenteredChanged(int index) {
    for (int i = 0; i < int(cards.size()); i++) if (cards[size_t(i)]) cards[size_t(i)]->SetCentered(i == index);
    _centeredIndex = index;
    RefreshHeader();
}

void GameModeScreen::RefreshHeader() {
    const bool any = _centeredIndex >= 0 && _centeredIndex < int(_visibleDefinitions.size());
    if (confirmButton) confirmButton->interactable = any; // also for a locked mode, which answers with a shake
    const GameModeDefinitionSO* mode = any ? _visibleDefinitions[size_t(_centeredIndex)].get() : nullptr;
    SetText(confirmButtonText, !mode ? LocalizeOr(noModesKey, "No modes available")
        : IsLocked(*mode) ? LocalizeOr(lockedKey, "Locked")
        : mode->mode == GameMode::LevelRun ? LocalizeOr(chooseLevelKey, "Choose Level") : LocalizeOr(playKey, "Play"));
}

void GameModeScreen::OnConfirmClicked() {
    if (_centeredIndex < 0 || _centeredIndex >= int(_visibleDefinitions.size())) return;
    const GameModeDefinitionSO& mode = *_visibleDefinitions[size_t(_centeredIndex)];
    if (IsLocked(mode)) cards[size_t(_centeredIndex)]->PlayDenyFeedback();
    else ActivateMode(mode);
}

void GameModeScreen::ActivateMode(const GameModeDefinitionSO& definition) {
    AnalyticsManager::LogGameModeSelected(EnumName(definition.mode));
    auto* player = PlayerManager::Instance.get();
    if (player) {
        player->SelectedGameMode = definition.mode;
        player->ModifiersEnabled = definition.mode == GameMode::Modifiers;
        std::optional<int> level;
        auto& unlocked = player->UnlockedLevels();
        if (definition.usesDedicatedLevel) level = definition.dedicatedLevelIndex;
        else if (definition.usesRandomLevel && !unlocked.empty()) level = unlocked[size_t(Random::Range(0, int(unlocked.size())))];
        player->SetDedicatedLevel(level);
    }
    if (definition.usesDedicatedLevel || definition.usesRandomLevel) StartRun();
    else ShowScreen(ScreenNames::LevelSelect);
}
