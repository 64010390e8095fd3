// Something that happened in the game: a name and its values, in the order in which they were given.
//
//     AnalyticsEvent("run_end").With("run_id", id).WithIf(error != "", "error_message", error)
#pragma once
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

class AnalyticsEvent {
public:
    using Value = std::variant<std::string, int64_t, double, bool>;
    struct Parameter {
        std::string name;
        Value value;
        std::string ValueText() const;
    };
    std::string EventName;
    std::vector<Parameter> Parameters;

    explicit AnalyticsEvent(std::string name) : EventName(std::move(name)) {}
    AnalyticsEvent& With(const std::string& name, Value value);   // replaces a value of the same name
    AnalyticsEvent& WithIf(bool condition, const std::string& name, Value value) { return condition ? With(name, std::move(value)) : *this; }
    std::string ToString() const;                         // prints "run_end { run_id=r1, reason=quit }"
};
