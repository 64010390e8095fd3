// Named factors and their product. Whoever slows something down takes back his own share only, in whatever order they end.
#pragma once
#include <map>
#include <string>
#include <string_view>

class Factors {
public:
    void Set(const std::string& name, float factor) { _all[name] = factor < 0 ? 0 : factor; }
    bool Remove(std::string_view name) {                  // false when there was none
        auto found = _all.find(name);
        if (found == _all.end()) return false;
        _all.erase(found);
        return true;
    }
    void Clear() { _all.clear(); }
    float Of(std::string_view name) const {               // 0 when there is none
        auto found = _all.find(name);
        return found == _all.end() ? 0 : found->second;
    }
    float Product() const {
        float product = 1;
        for (auto& [name, factor] : _all) product *= factor;
        return product;
    }
private:
    std::map<std::string, float, std::less<>> _all;
};
