#include "engine/base/base64.h"
#include <cstdint>

static constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::string_view bytes) {            // three bytes become four letters
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t bits = 0;
        for (size_t j = i; j < i + 3; j++) bits = bits << 8 | (j < bytes.size() ? uint8_t(bytes[j]) : 0);
        for (int shift = 18; shift >= 0; shift -= 6) text += Alphabet[bits >> shift & 63];
    }
    for (size_t missing = (3 - bytes.size() % 3) % 3; missing > 0; missing--) text[text.size() - missing] = '=';
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string bytes;
    uint32_t bits = 0;
    size_t letters = 0, fillers = 0;
    for (char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        size_t value = Alphabet.find(c);
        if (c == '=') fillers++;
        else if (value == Alphabet.npos || fillers > 0) return std::nullopt;
        bits = bits << 6 | uint32_t(c == '=' ? 0 : value);
        if (++letters % 4 == 0) bytes.append({char(bits >> 16), char(bits >> 8), char(bits)});
    }
    if (letters % 4 != 0 || fillers > 2) return std::nullopt;
    bytes.erase(bytes.size() - fillers);
    return bytes;
}
