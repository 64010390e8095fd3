// For maps with case-insensitive keys:  std::map<std::string, int, IgnoreCase>
#pragma once
#include <algorithm>
#include <string_view>

struct IgnoreCase {
    using is_transparent = void;                          // allows look-ups with any kind of text
    bool operator()(std::string_view a, std::string_view b) const {
        auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
        return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
    }
};
