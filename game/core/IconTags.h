// Pictures inside texts.
#pragma once
#include <string>

struct IconTags {
    static constexpr const char
        *Coin = R"(<sprite name="icon_coin">)", *Gem = R"(<sprite name="icon_gem">)", *Heart = R"(<sprite name="icon_heart">)",
        *Shield = R"(<sprite name="icon_shield">)", *Magnet = R"(<sprite name="icon_magnet">)", *Dash = R"(<sprite name="icon_dash">)",
        *Star = R"(<sprite name="icon_star">)", *Ad = R"(<sprite name="icon_ad">)", *Time = R"(<sprite name="icon_time">)",
        *Score = R"(<sprite name="icon_score">)";

    static std::string Tag(const std::string& spriteName) { return spriteName.empty() ? "" : "<sprite name=\"" + spriteName + "\">"; }
    static std::string WithAmount(const std::string& tag, int amount, bool tagFirst = true, const std::string& separator = "") {
        return tagFirst ? tag + separator + std::to_string(amount) : std::to_string(amount) + separator + tag;
    }
    static std::string CoinWith(int amount, bool tagFirst = true, const std::string& separator = "") { return WithAmount(Coin, amount, tagFirst, separator); }
    static std::string GemWith(int amount, bool tagFirst = true, const std::string& separator = "") { return WithAmount(Gem, amount, tagFirst, separator); }
};
