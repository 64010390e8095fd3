#include "game/analytics/AnalyticsEvent.h"
#include "engine/base/format.h"
#include <algorithm>

std::string AnalyticsEvent::Parameter::ValueText() const { return std::visit([](auto& v) { return Format("{0}", v); }, value); }

AnalyticsEvent& AnalyticsEvent::With(const std::string& name, Value value) {
    if (name.empty()) return *this;
    auto known = std::ranges::find(Parameters, name, &Parameter::name);
    if (known != Parameters.end()) known->value = std::move(value);
    else Parameters.push_back({name, std::move(value)});
    return *this;
}

std::string AnalyticsEvent::ToString() const {
    std::string all;
    for (auto& p : Parameters)
        all += (all.empty() ? "" : ", ") + p.name + "=" + p.ValueText();
    return all.empty() ? EventName : EventName + " { " + all + " }";
}
