// Stands in for the games service where there is none. Its cloud is a file beside the saved game, and it can fail, be slow or
// never answer.
#pragma once
#include "engine/scene/component.h"
#include "game/core/IGamesService.h"
#include "game/core/ServiceMood.h"
#include <set>

class LocalGamesService : public Component, public IGamesService {
public:
    ServiceMood mood = ServiceMood::Answers;              // how its cloud behaves
    ServiceMood signInMood = ServiceMood::Answers;
    float delay = 0, signInDelay = 0;                     // seconds before an answer
    bool knowsPlayer = false;                             // when on, it can sign the player in without asking him

    bool IsSignedIn() const override { return _signedIn; }
    Answer<GamesStatus> SignIn(bool askPlayer) override;
    Answer<SavedGame> ReadSavedGame(const std::string& name) override;
    Answer<GamesStatus> WriteSavedGame(const std::string& name, const std::string& description, const std::string& bytes) override;
    Answer<GamesStatus> UnlockAchievement(const std::string& id) override;

    void Awake() override;
    void Describe(Fields& f);
private:
    template <class T> Answer<T> Reply(ServiceMood now, float wait, std::function<T()> success, T failure);
    bool _signedIn = false;
    std::set<std::string> _achievements;
};
