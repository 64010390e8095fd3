// Errors in a run that the player should know of: a text for the log and one for the player.
#pragma once
#include "engine/base/event.h"
#include "game/core/Logger.h"

class GameplayErrorHandler {
public:
    Event<const std::string&, const std::string&> OnCriticalError;   // the first text is for the log, the second for the player
    void ReportCriticalError(const std::string& log, const std::string& userMessage) {
        Logger::LogError(log);
        OnCriticalError(log, userMessage);
    }
};
