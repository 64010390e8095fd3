#include "game/core/LocalGamesService.h"
#include "engine/storage/storage.h"
#include "game/core/ServiceLocator.h"

COMPONENT(LocalGamesService)
void LocalGamesService::Describe(Fields& f) { FIELDS(mood, signInMood, delay, signInDelay, knowsPlayer); SHOW(_signedIn); }
void LocalGamesService::Awake() { ServiceLocator::Register<IGamesService>(this); }

// The mood at the time of the request decides; the request itself is carried out when the answer comes.
template <class T> Answer<T> LocalGamesService::Reply(ServiceMood now, float wait, std::function<T()> success, T failure) {
    Answer<T> answer;
    if (now == ServiceMood::Silent) return answer;
    if (now == ServiceMood::Fails) success = [failure] { return failure; };
    RunOnMainThread([answer, success] { answer.Give(success()); }, wait);
    return answer;
}

Answer<GamesStatus> LocalGamesService::SignIn(bool askPlayer) {
    return Reply<GamesStatus>(signInMood, signInDelay, [self = Ref(this), askPlayer] {
        if (!self || (!askPlayer && !self->knowsPlayer)) return GamesStatus::Canceled;
        self->_signedIn = true;
        return GamesStatus::Success;
    }, GamesStatus::InternalError);
}

static std::string CloudFile(const std::string& name) { return "cloud." + name; }

Answer<SavedGame> LocalGamesService::ReadSavedGame(const std::string& name) {
    return Reply<SavedGame>(mood, delay, [name] { return SavedGame{GamesStatus::Success, ReadTextFile(CloudFile(name)).value_or("")}; }, {});
}

Answer<GamesStatus> LocalGamesService::WriteSavedGame(const std::string& name, const std::string&, const std::string& bytes) {
    return Reply<GamesStatus>(mood, delay, [name, bytes] { SaveTextFile(CloudFile(name), bytes); return GamesStatus::Success; }, GamesStatus::InternalError);
}

Answer<GamesStatus> LocalGamesService::UnlockAchievement(const std::string& id) {
    return Reply<GamesStatus>(mood, delay, [self = Ref(this), id] {
        if (!self || !self->_signedIn) return GamesStatus::NotAuthenticated;
        self->_achievements.insert(id);
        return GamesStatus::Success;
    }, GamesStatus::InternalError);
}
