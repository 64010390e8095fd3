// The phone's games service: signs the player in, and keeps his saved games and achievements in its cloud. Answers may take long
// or never come, so callers set a time limit. ServiceLocator::Get<IGamesService>() is nullptr on a phone without one.
#pragma once
#include "engine/base/describe.h"
#include "engine/scene/answer.h"

ENUM(GamesStatus, Success, InternalError, Canceled, NotAuthenticated, Timeout)

struct SavedGame {
    GamesStatus status = GamesStatus::InternalError;
    std::string bytes;                                    // empty when nothing was ever saved
};

class IGamesService {
public:
    virtual ~IGamesService() = default;
    virtual bool IsSignedIn() const = 0;
    virtual Answer<GamesStatus> SignIn(bool askPlayer) = 0;   // without `askPlayer`, it succeeds only if he has signed in before
    virtual Answer<SavedGame> ReadSavedGame(const std::string& name) = 0;
    virtual Answer<GamesStatus> WriteSavedGame(const std::string& name, const std::string& description, const std::string& bytes) = 0;
    virtual Answer<GamesStatus> UnlockAchievement(const std::string& id) = 0;   // has no effect if it is unlocked already
};
