#include "engine/storage/json.h"
#include "engine/base/log.h"
#include "engine/storage/storage.h"
#include <nlohmann/json.hpp>

namespace {
using Json = nlohmann::ordered_json;

Json Write(const void* value, const Kind& kind);

Json WriteRecord(const void* record, const TypeInfo& type) {
    Json out = Json::object();
    for (auto& f : type.fields) if (!f.runtime) out[f.name] = Write(static_cast<const char*>(record) + f.offset, *f.kind);
    return out;
}

Json Write(const void* value, const Kind& kind) {
    switch (kind.shape) {
        case Kind::Bool: return *static_cast<const bool*>(value);
        case Kind::Int: case Kind::Enum: return *static_cast<const int*>(value);
        case Kind::Long: return *static_cast<const int64_t*>(value);
        case Kind::Float: return *static_cast<const float*>(value);
        case Kind::Double: return *static_cast<const double*>(value);
        case Kind::Text: return *static_cast<const std::string*>(value);
        case Kind::Record: return WriteRecord(value, kind.record());
        case Kind::Custom: return kind.print(value);
        case Kind::Reference: return nullptr;             // stored records name things by id
        case Kind::List: case Kind::Maybe: {
            int count = -1;
            auto* first = static_cast<const char*>(kind.resize(const_cast<void*>(value), count));
            if (kind.shape == Kind::Maybe) return count ? Write(first, *kind.item) : Json(nullptr);
            Json out = Json::array();
            for (int i = 0; i < count; i++) out.push_back(Write(first + size_t(i) * kind.item->size, *kind.item));
            return out;
        }
    }
    return nullptr;
}

void Read(void* value, const Kind& kind, const Json& json);

void ReadRecord(void* record, const TypeInfo& type, const Json& json) {
    static const Json absent;
    for (auto& f : type.fields) {
        if (f.runtime) continue;
        auto found = json.is_object() ? json.find(f.name) : json.end();
        Read(static_cast<char*>(record) + f.offset, *f.kind, json.is_object() && found != json.end() ? *found : absent);
    }
}

// A whole number that fits; anything else counts as 0.
template <class Whole> Whole ReadWhole(const Json& json) {
    if (json.is_number_integer()) {                       // a double holds no more than 53 bits
        bool fits = json.is_number_unsigned() ? std::in_range<Whole>(json.get<uint64_t>()) : std::in_range<Whole>(json.get<int64_t>());
        return fits ? json.get<Whole>() : 0;
    }
    constexpr double End = -double(std::numeric_limits<Whole>::min());   // the first one that is too large
    double n = json.is_number() ? json.get<double>() : 0;
    return n >= -End && n < End ? Whole(n) : 0;
}

template <class Real> Real ReadReal(const Json& json) {
    Real n = json.is_number() ? json.get<Real>() : 0;
    return std::isfinite(n) ? n : 0;
}

void ReadCustom(void* value, const Kind& kind, const Json& json) {   // a value that can't be read stays as it was
    if (!json.is_string()) return;
    try {
        kind.parse(value, ParseData("value: " + json.get<std::string>(), "a stored value").items.at(0).second);
    } catch (const std::exception&) {}
}

void Read(void* value, const Kind& kind, const Json& json) {
    switch (kind.shape) {
        case Kind::Bool: *static_cast<bool*>(value) = json.is_boolean() && json.get<bool>(); break;
        case Kind::Int: case Kind::Enum: *static_cast<int*>(value) = ReadWhole<int>(json); break;
        case Kind::Long: *static_cast<int64_t*>(value) = ReadWhole<int64_t>(json); break;
        case Kind::Float: *static_cast<float*>(value) = ReadReal<float>(json); break;
        case Kind::Double: *static_cast<double*>(value) = ReadReal<double>(json); break;
        case Kind::Text: *static_cast<std::string*>(value) = json.is_string() ? json.get<std::string>() : ""; break;
        case Kind::Record: ReadRecord(value, kind.record(), json); break;
        case Kind::Custom: ReadCustom(value, kind, json); break;
        case Kind::Reference: break;
        case Kind::List: case Kind::Maybe: {
            int count = kind.shape == Kind::Maybe ? !json.is_null() : json.is_array() ? int(json.size()) : 0;
            auto* first = static_cast<char*>(kind.resize(value, count));
            for (int i = 0; i < count; i++) Read(first + size_t(i) * kind.item->size, *kind.item, kind.shape == Kind::Maybe ? json : json[size_t(i)]);
            break;
        }
    }
}
}

// Tells whether a value can be read as that kind without loss. Some writers put null where a text or a list is empty.
static bool Fits(const Json& json, const Kind& kind) {
    auto fieldFits = [&](const Field& f) {
        auto found = json.find(f.name);
        return f.runtime || found == json.end() || Fits(*found, *f.kind);
    };
    switch (kind.shape) {
        case Kind::Bool: return json.is_boolean();
        case Kind::Int: case Kind::Enum: return json.is_number() && std::abs(json.get<double>()) <= double(std::numeric_limits<int>::max());
        case Kind::Long: case Kind::Double: return json.is_number();
        case Kind::Float: return json.is_number() && std::isfinite(json.get<float>());
        case Kind::Text: case Kind::Custom: return json.is_string() || json.is_null();
        case Kind::Record: return json.is_null() || (json.is_object() && std::ranges::all_of(kind.record().fields, fieldFits));
        case Kind::List: return json.is_null() || (json.is_array() && std::ranges::all_of(json, [&](const Json& item) { return Fits(item, *kind.item); }));
        case Kind::Maybe: return json.is_null() || Fits(json, *kind.item);
        case Kind::Reference: break;
    }
    return false;
}

nlohmann::ordered_json ParseJson(const std::string& text) {
    constexpr int MaxDepth = 64;
    return Json::parse(text, [](int depth, Json::parse_event_t, const Json&) { return depth <= MaxDepth; }, false);
}

std::string ToJson(const void* record, const TypeInfo& type, bool pretty) {
    return WriteRecord(record, type).dump(pretty ? 4 : -1, ' ', false, Json::error_handler_t::replace);
}

bool FromJson(void* record, const TypeInfo& type, const std::string& text) {
    Json json = ParseJson(text);
    if (!json.is_object()) return false;
    ReadRecord(record, type, json);
    return true;
}

bool UpdateFromJson(void* record, const TypeInfo& type, const std::string& text) {
    Json json = ParseJson(text);
    if (!json.is_object()) return false;
    bool all = true;
    for (auto& f : type.fields) {
        auto found = json.find(f.name);
        if (f.runtime || found == json.end()) continue;
        if (Fits(*found, *f.kind)) Read(static_cast<char*>(record) + f.offset, *f.kind, *found);
        else all = false;
    }
    return all;
}
