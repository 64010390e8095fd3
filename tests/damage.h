// What disks, other devices and curious players make of a stored text.
#pragma once
#include "engine/base/random.h"
#include <string>

inline std::string Damaged(std::string text, SeededRandom& dice) {
    static const char* const odd[] = {"null", "-1", "1e999", "99999999999999999999", "\"\\ud800\"", "[[[[", "{}", "true", "[]", "\"\xff\""};
    auto anywhere = [&] { return size_t(dice.Next(int(text.size()))); };
    switch (dice.Next(4)) {
        case 0: text.resize(anywhere()); break;
        case 1: for (int i = 0; i < 5; i++) text[anywhere()] = char(dice.Next(256)); break;
        default: {                                        // another value in the place of one
            size_t colon = text.find(':', anywhere());
            if (colon == std::string::npos) break;
            text.replace(colon + 1, text.find_first_of(",}]", colon) - colon - 1, odd[dice.Next(10)]);
        }
    }
    return text;
}
