// Who ran best. There is no service behind it yet: it shows samples.
#pragma once
#include "game/ui/AnimatedUIScreen.h"

class Text;
class Template;

struct LeaderboardEntryData {
    std::string playerName;
    int score = 0;
};

class LeaderboardEntryUI final : public Component {
public:
    void Setup(const LeaderboardEntryData& data);
    void Describe(Fields& f);
private:
    Ref<Text> playerNameText, scoreText;
};

class LeaderboardScreen final : public AnimatedUIScreen {
public:
    void OnShow() override;
    void Describe(Fields& f);
private:
    void LoadLeaderboard();
    void ClearEntries();
    static std::vector<LeaderboardEntryData> GetLeaderboardData();

    Ref<GameObject> entriesContainer;
    Ref<Template> entryPrefab;
    Ref<Text> infoText;                                   // it takes the place of the rows
    std::vector<Ref<GameObject>> entryInstances;
};
