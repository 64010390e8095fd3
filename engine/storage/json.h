// JSON that can't be trusted: a saved file may be damaged or changed by others.
#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>

// The result is discarded (see is_discarded) when the text is no JSON. Values nested deeper than any of our records are left out:
// they could overflow the stack.
nlohmann::ordered_json ParseJson(const std::string& text);
