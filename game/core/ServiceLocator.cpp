#include "game/core/ServiceLocator.h"
#include "game/core/Logger.h"

void ServiceLocator::Warn(const char* what, const std::string& type) { Logger::LogWarning("[ServiceLocator] " + (what + type)); }
