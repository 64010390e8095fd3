#include "engine/base/describe.h"
#include "engine/base/format.h"
#include <algorithm>
#include <charconv>
#include <cstring>
#include <deque>
#include <limits>
#include <map>

namespace {
std::map<std::string, Color>& ColorNames() { static auto* names = new std::map<std::string, Color>; return *names; }

bool ParseNamedColor(Color& color, const std::string& text) {   // "cyan" or "cyan/50"
    size_t slash = text.find('/');
    auto named = ColorNames().find(text.substr(0, slash));
    double percent = 100;
    if (named == ColorNames().end() || (slash != text.npos && !ParseNumber(text.substr(slash + 1), percent))) return false;
    color = named->second;
    if (slash != text.npos) color.a = float(percent / 100);
    return true;
}

bool ParseColor(Color& color, const Data& d) {
    if (d.kind == Data::List) {
        if (!d.Numbers({&color.r, 4}, 3)) return false;
        if (d.items.size() == 3) color.a = 1;
        return true;
    }
    if (!d.text.starts_with('#')) return ParseNamedColor(color, d.text);
    std::string digits = d.text.substr(1);
    if (digits.size() == 3 || digits.size() == 4) {       // #rgb means #rrggbb
        std::string wide;
        for (char x : digits) wide += {x, x};
        digits = wide;
    }
    if (digits.size() == 6) digits += "ff";
    uint32_t n = 0;
    auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), n, 16);
    if (digits.size() != 8 || error != std::errc() || stop != digits.data() + 8) return false;
    color = {float(n >> 24) / 255, float(n >> 16 & 255) / 255, float(n >> 8 & 255) / 255, float(n & 255) / 255};
    return true;
}

template <class Do> void EachName(const char* s, Do found) {   // "A, B = 4, C" gives A 0, B 4, C 5
    for (int value = 0; *s; value++) {
        s += std::strspn(s, ", \n");
        size_t n = std::strcspn(s, " ,=\n");
        std::string_view name(s, n);
        s += n;
        s += std::strspn(s, " ");
        if (*s == '=') { char* end; value = int(std::strtol(s + 1, &end, 0)); s = end; }
        if (!name.empty()) found(name, value);
    }
}
}

#define PLAIN(T, S) const Kind* KindOf(Is<T>) { static const Kind k{.shape = Kind::S, .size = sizeof(T)}; return &k; }
PLAIN(bool, Bool)
PLAIN(int, Int)
PLAIN(int64_t, Long)
PLAIN(float, Float)
PLAIN(double, Double)
PLAIN(std::string, Text)
#undef PLAIN

const Kind* KindOf(Is<Vec2>) {
    static const Kind k = CustomKind<Vec2>("two numbers: [x y]",
        [](Vec2& v, const Data& d) { return d.Numbers({&v.x, 2}, 2); }, [](const Vec2& v) { return TextOf({v.x, v.y}); });
    return &k;
}
const Kind* KindOf(Is<Vec3>) {
    static const Kind k = CustomKind<Vec3>("two or three numbers: [x y z]",
        [](Vec3& v, const Data& d) { return d.Numbers({&v.x, 3}, 2); }, [](const Vec3& v) { return TextOf({v.x, v.y, v.z}); });
    return &k;
}
const Kind* KindOf(Is<Rect>) {
    static const Kind k = CustomKind<Rect>("four numbers: [x y width height]",
        [](Rect& r, const Data& d) { return d.Numbers({&r.x, 4}, 4); }, [](const Rect& r) { return TextOf({r.x, r.y, r.width, r.height}); });
    return &k;
}
const Kind* KindOf(Is<Color>) {
    static const Kind k = CustomKind<Color>("a colour: #rrggbb, #rrggbbaa, [r g b a] or a name of the palette",
        [](Color& c, const Data& d) { return ParseColor(c, d); }, [](const Color& c) { return TextOf({c.r, c.g, c.b, c.a}); });
    return &k;
}

void NameColor(const std::string& name, const Color& color) { ColorNames()[name] = color; }
Color NamedColor(const std::string& name) { auto c = ColorNames().find(name); return c == ColorNames().end() ? Color() : c->second; }

const Field* TypeInfo::Find(std::string_view n) const {
    for (auto& f : fields) if (f.name == n) return &f;
    return nullptr;
}

TypeInfo MakeTypeInfo(const char* mangledName, void (*describe)(TypeInfo&)) {
    TypeInfo t;
    t.name = TypeName(mangledName);
    describe(t);
    return t;
}

Field& Fields::operator[](std::string_view name) {
    for (auto& f : _type.fields) if (f.name == name) return f;
    throw std::logic_error(_type.name + " describes no field '" + std::string(name) + "'");
}

void Fields::One(bool runtime, const char*& names, void* field, const Kind* kind) {
    names += std::strspn(names, ", \n");
    size_t n = std::strcspn(names, ", \n");
    _type.fields.push_back({std::string(names, n), size_t(static_cast<char*>(field) - _sample), kind, runtime});
    names += n;
}

void Fields::Word(const char* name, const char* expects, bool (*parse)(void*, const Data&)) {
    static auto& kinds = *new std::deque<Kind>;           // never freed
    auto* kind = &kinds.emplace_back(Kind{.shape = Kind::Custom, .parse = parse, .print = [](const void*) { return std::string(); },
        .copy = [](void*, const void*) {}, .expects = expects});
    _type.fields.push_back({name, 0, kind, false});
}

std::string EnumName(const char* names, int value) {
    std::string out = std::to_string(value);
    EachName(names, [&](std::string_view name, int v) { if (v == value) out = name; });
    return out;
}

std::optional<int> EnumValue(const char* names, std::string_view wanted) {
    std::optional<int> out;
    EachName(names, [&](std::string_view name, int v) { if (name == wanted) out = v; });
    return out;
}

// ---- the four kinds of numbers ----

static bool IsNumber(const Kind& k) { return k.shape == Kind::Int || k.shape == Kind::Long || k.shape == Kind::Float || k.shape == Kind::Double; }

static double GetNumber(const void* from, const Kind& k) {
    switch (k.shape) {
        case Kind::Int: return *static_cast<const int*>(from);
        case Kind::Long: return double(*static_cast<const int64_t*>(from));
        case Kind::Float: return *static_cast<const float*>(from);
        default: return *static_cast<const double*>(from);
    }
}

template <class Whole> static Whole NearestWhole(double n) {
    constexpr Whole low = std::numeric_limits<Whole>::min(), high = std::numeric_limits<Whole>::max();
    return n >= double(high) ? high : n <= double(low) ? low : Whole(n);
}

static void SetNumber(void* to, const Kind& k, double n) {
    switch (k.shape) {
        case Kind::Int: *static_cast<int*>(to) = NearestWhole<int>(n); break;
        case Kind::Long: *static_cast<int64_t*>(to) = NearestWhole<int64_t>(n); break;
        case Kind::Float: *static_cast<float*>(to) = float(n); break;
        default: *static_cast<double*>(to) = n;
    }
}

static void LoadNumber(void* to, const Kind& k, const Data& d, Loader& loader) {
    double n;
    if (!ParseNumber(d.text, n)) return loader.Complain(d, "a number is expected, not '" + d.text + "'");
    SetNumber(to, k, n);
    if (k.shape != Kind::Long) return;
    int64_t exact;                                        // a double holds only 53 bits of a Long
    const char* end = d.text.data() + d.text.size();
    if (auto [stop, error] = std::from_chars(d.text.data(), end, exact); error == std::errc() && stop == end) *static_cast<int64_t*>(to) = exact;
}

// ---- loading ----

void LoadRecord(void* record, const TypeInfo& type, const Data& data, Loader& loader) {
    auto load = [&](const Field& f, const Data& value) {
        void* at = static_cast<char*>(record) + f.offset;
        LoadValue(at, *f.kind, value, loader);
        if (!IsNumber(*f.kind)) return;
        double n = GetNumber(at, *f.kind);
        if (n >= f.min && n <= f.max) return;
        loader.Complain(value, Format("{0} lies between {1} and {2}, not {3}", f.name, f.min, f.max, value.text));
        SetNumber(at, *f.kind, n < f.min ? f.min : f.max);
    };
    if (data.kind == Data::List) {                        // [9 12]: the first fields, in their order
        for (size_t i = 0; i < data.items.size(); i++) {
            if (i >= type.fields.size() || type.fields[i].runtime)
                return loader.Complain(data, type.name + " has fewer fields than there are values here");
            const Field& f = type.fields[i];
            const Data& value = data.items[i].second;
            if (f.kind->shape == Kind::Bool && value.text == f.name)   // a name alone means yes, as in { }
                *reinterpret_cast<bool*>(static_cast<char*>(record) + f.offset) = true;
            else load(f, value);
        }
        return;
    }
    if (data.kind != Data::Record && data.text != "yes") return loader.Complain(data, type.name + " expects { ... }, not '" + data.text + "'");
    if (data.kind == Data::Record && !data.text.empty() && data.text != type.name)
        loader.Complain(data, "a " + type.name + " is expected, not a " + data.text);
    for (auto& [key, value] : data.items) {
        const Field* f = type.Find(key);
        if (f && !f->runtime) { load(*f, value); continue; }
        std::vector<std::string_view> names;
        for (auto& known : type.fields) if (!known.runtime) names.push_back(known.name);
        loader.Complain(value, type.name + " has no field '" + key + "'" + WhatFits(key, names));
    }
    for (auto check : type.checks) check(record, data, loader);
}

void LoadValue(void* v, const Kind& k, const Data& d, Loader& loader) {
    switch (k.shape) {
        case Kind::Bool:
            if (d.text == "yes" || d.text == "true") *static_cast<bool*>(v) = true;
            else if (d.text == "no" || d.text == "false") *static_cast<bool*>(v) = false;
            else loader.Complain(d, "yes or no is expected, not '" + d.text + "'");
            break;
        case Kind::Int: case Kind::Long: case Kind::Float: case Kind::Double: LoadNumber(v, k, d, loader); break;
        case Kind::Text:
            if (d.kind != Data::Word && d.kind != Data::Text) return loader.Complain(d, "a text is expected");
            *static_cast<std::string*>(v) = d.text;
            break;
        case Kind::Enum:
            if (auto value = EnumValue(k.names, d.text)) *static_cast<int*>(v) = *value;
            else loader.Complain(d, "'" + d.text + "' is none of: " + k.names);
            break;
        case Kind::Reference: {
            if (d.text == "none" && d.kind == Data::Word) { k.aim(v, nullptr); break; }
            Thing* t = d.text.starts_with('@') ? loader.Inner(d, k) : loader.Asset(d, k);
            if (t && !k.aim(v, t)) loader.Complain(d, "a " + k.targetType() + " is expected, not a " + TypeName(typeid(*t).name()));
            break;
        }
        case Kind::List: {
            if (d.kind != Data::List) return loader.Complain(d, "a list is expected: [...]");
            int count = int(d.items.size()), kept = 0;
            char* first = static_cast<char*>(k.resize(v, count));
            for (auto& [_, item] : d.items) {
                void* at = first + size_t(kept) * k.item->size;
                LoadValue(at, *k.item, item, loader);
                // What is missing was reported. It is left out, so that whoever reads the list needn't expect an empty reference.
                kept += k.item->shape != Kind::Reference || k.item->target(at) || item.text == "none";
            }
            k.resize(v, kept);
            break;
        }
        case Kind::Maybe: {
            int one = d.kind == Data::Word && d.text == "none" ? 0 : 1;
            if (void* value = k.resize(v, one)) LoadValue(value, *k.item, d, loader);
            break;
        }
        case Kind::Record: LoadRecord(v, k.record(), d, loader); break;
        case Kind::Custom:
            if (!k.parse(v, d)) loader.Complain(d, std::string("expected ") + k.expects + (d.text.empty() ? "" : ", not '" + d.text + "'"));
            break;
    }
}

// ---- copying ----

void CopyRecord(void* to, const void* from, const TypeInfo& type, Aim aim, void* context) {
    for (auto& f : type.fields)
        if (!f.runtime) CopyValue(static_cast<char*>(to) + f.offset, static_cast<const char*>(from) + f.offset, *f.kind, aim, context);
}

void CopyValue(void* to, const void* from, const Kind& k, Aim aim, void* context) {
    switch (k.shape) {
        case Kind::Bool: *static_cast<bool*>(to) = *static_cast<const bool*>(from); break;
        case Kind::Int: case Kind::Float: case Kind::Enum: std::memcpy(to, from, 4); break;
        case Kind::Long: case Kind::Double: std::memcpy(to, from, 8); break;
        case Kind::Text: *static_cast<std::string*>(to) = *static_cast<const std::string*>(from); break;
        case Kind::Custom: k.copy(to, from); break;
        case Kind::Record: CopyRecord(to, from, k.record(), aim, context); break;
        case Kind::Reference: {
            Thing* target = k.target(from);
            k.aim(to, aim && target ? aim(target, context) : target);
            break;
        }
        case Kind::List: case Kind::Maybe: {
            int count = -1;
            auto* source = static_cast<const char*>(k.resize(const_cast<void*>(from), count));
            auto* first = static_cast<char*>(k.resize(to, count));
            for (int i = 0; i < count; i++) CopyValue(first + size_t(i) * k.item->size, source + size_t(i) * k.item->size, *k.item, aim, context);
            break;
        }
    }
}

static bool HoldsReferences(const Kind& k) {
    if (k.shape == Kind::List || k.shape == Kind::Maybe) return HoldsReferences(*k.item);
    if (k.shape != Kind::Record) return k.shape == Kind::Reference;
    return std::ranges::any_of(k.record().fields, [](auto& f) { return !f.runtime && HoldsReferences(*f.kind); });
}

void CopyPlainFields(void* to, const void* from, const TypeInfo& type) {
    for (auto& f : type.fields) {
        if (f.runtime) continue;
        void* mine = static_cast<char*>(to) + f.offset;
        auto* theirs = static_cast<const char*>(from) + f.offset;
        bool namesAsset = f.kind->shape == Kind::Reference && f.kind->asset;
        if (f.kind->shape == Kind::Record) CopyPlainFields(mine, theirs, f.kind->record());
        else if (namesAsset || !HoldsReferences(*f.kind)) CopyValue(mine, theirs, *f.kind);
    }
}
