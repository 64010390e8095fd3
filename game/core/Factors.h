// Named factors and their product. Several effects can slow something down, and each removes only its own factor, in any order.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

class Factors {
public:
    void Set(std::string_view name, float factor) {
        auto found = _all.find(name);
        if (found == _all.end()) found = _all.emplace(name, std::nullopt).first;
        found->second = factor < 0 ? 0 : factor;
    }
    bool Remove(std::string_view name) {                  // false when there was none
        auto found = _all.find(name);
        return found != _all.end() && std::exchange(found->second, std::nullopt);
    }
    void Clear() { _all.clear(); }
    float Of(std::string_view name) const {               // 0 when there is none
        auto found = _all.find(name);
        return found == _all.end() ? 0 : found->second.value_or(0);
    }
    float Product() const {
        float product = 1;
        for (auto& [name, factor] : _all) product *= factor.value_or(1);
        return product;
    }
private:
    std::map<std::string, std::optional<float>, std::less<>> _all;   // removed ones keep their entry, as they are often set again
};
