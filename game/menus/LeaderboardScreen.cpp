#include "game/menus/LeaderboardScreen.h"
#include "engine/base/format.h"
#include "engine/scene/assets.h"
#include "engine/ui/text.h"
#include "game/core/calls.h"

COMPONENT(LeaderboardEntryUI)
void LeaderboardEntryUI::Describe(Fields& f) { FIELDS(playerNameText, scoreText); }

void LeaderboardEntryUI::Setup(const LeaderboardEntryData& data) {
    playerNameText->text = data.playerName;
    scoreText->text = Format("{0}", data.score);
}

COMPONENT(LeaderboardScreen)
void LeaderboardScreen::Describe(Fields& f) {
    AnimatedUIScreen::Describe(f);
    FIELDS(entriesContainer, entryPrefab, infoText);
    SHOW(entryInstances);
}

void LeaderboardScreen::OnShow() {
    AnimatedUIScreen::OnShow();
    LoadLeaderboard();
}

void LeaderboardScreen::LoadLeaderboard() {
    ClearEntries();
    infoText->text = Localize("LEADERBOARD_LOADING");
    const auto data = GetLeaderboardData();
    infoText->text = data.empty() ? Localize("LEADERBOARD_EMPTY") : "";
    for (auto& entry : data) {
        GameObject* row = Instantiate(entryPrefab.get(), entriesContainer.get());
        if (auto view = row->GetComponent<LeaderboardEntryUI>()) view->Setup(entry);
        entryInstances.push_back(row);
    }
}

void LeaderboardScreen::ClearEntries() { for (auto& row : std::exchange(entryInstances, {})) if (row) Destroy(row.get()); }

std::vector<LeaderboardEntryData> LeaderboardScreen::GetLeaderboardData() { return {{"Player1", 12345}, {"Player2", 9000}, {"Player3", 5000}}; }
