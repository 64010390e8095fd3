#include "game/analytics/AnalyticsEvent.h"
#include "engine/base/format.h"
#include <algorithm>

AnalyticsEvent& AnalyticsEvent::With(const std::string& name, Value value) {
    auto known = std::ranges::find(Parameters, name, &Parameter::name);
    if (known != Parameters.end()) known->value = std::move(value);
    else Parameters.push_back({name, std::move(value)});
    return *this;
}

std::string AnalyticsEvent::ToString() const {
    std::string all;
    for (auto& p : Parameters)
        all += (all.empty() ? "" : ", ") + p.name + "=" + std::visit([](auto& value) { return Format("{0}", value); }, p.value);
    return all.empty() ? EventName : EventName + " { " + all + " }";
}
