// JSON from outside: a saved file may be damaged, or written by anybody.
#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>

// Discarded when the text is no JSON. What lies deeper than any record of ours is left out, or it would blow the stack.
nlohmann::ordered_json ParseJson(const std::string& text);
