// Bytes as plain text: A-Z, a-z, 0-9, + and /, with = at the end.
#pragma once
#include <optional>
#include <string>
#include <string_view>

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);   // returns nothing if the text isn't Base64. Blanks and line ends are skipped
