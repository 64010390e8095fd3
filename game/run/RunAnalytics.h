// The analytics events of a run.
#pragma once
#include <string>

class GameplayManager;
struct RunResult;

namespace RunAnalytics {
void TellRunStart(const GameplayManager& run);
void TellLevelStart(const GameplayManager& run);
void TellLifeLost(const GameplayManager& run, const std::string& cause);
void TellRunEnd(const RunResult& result);
}
