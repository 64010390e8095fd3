// The language that the phone is set to.
#pragma once
#include <string>

std::string PreferredLanguageCode();                      // "en", "pl"; empty when the system doesn't say
