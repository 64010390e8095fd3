#include "engine/base/describe.h"
#include <charconv>
#include <cstring>
#include <deque>
#include <map>

namespace {
bool ParseNumber(const std::string& text, double& out) {
    const char* end = text.data() + text.size();
    const char* from = text.data() + (text.size() > 1 && text[0] == '+');
    auto [stop, error] = std::from_chars(from, end, out);
    return error == std::errc() && stop == end && std::isfinite(out);
}

template <int N> bool ParseFloats(float* out, const Data& d, int least = N) {
    if (d.kind != Data::List || int(d.items.size()) > N || int(d.items.size()) < least) return false;
    for (size_t i = 0; i < d.items.size(); i++) {
        double n;
        if (!ParseNumber(d.items[i].second.text, n)) return false;
        out[i] = float(n);
    }
    return true;
}

std::string Print(double n) {
    char text[32];
    auto [end, error] = std::to_chars(text, text + sizeof text, float(n));
    return std::string(text, end);
}

std::map<std::string, Color>& ColorNames() { static auto* names = new std::map<std::string, Color>; return *names; }

bool ParseColor(void* value, const Data& d) {
    Color c;
    if (auto named = ColorNames().find(d.text.substr(0, d.text.find('/'))); named != ColorNames().end()) {
        c = named->second;
        double percent;
        if (size_t slash = d.text.find('/'); slash != d.text.npos) {
            if (!ParseNumber(d.text.substr(slash + 1), percent)) return false;
            c.a = float(percent / 100);
        }
        *static_cast<Color*>(value) = c;
        return true;
    }
    if (d.kind == Data::List) {
        if (!ParseFloats<4>(&c.r, d, 3)) return false;
    } else {
        if (d.text.empty() || d.text[0] != '#') return false;
        std::string digits = d.text.substr(1);
        if (digits.size() == 3 || digits.size() == 4) {   // #rgb means #rrggbb
            std::string wide;
            for (char x : digits) wide += {x, x};
            digits = wide;
        }
        if (digits.size() == 6) digits += "ff";
        uint32_t n = 0;
        auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), n, 16);
        if (digits.size() != 8 || error != std::errc() || stop != digits.data() + 8) return false;
        c = {float(n >> 24) / 255, float(n >> 16 & 255) / 255, float(n >> 8 & 255) / 255, float(n & 255) / 255};
    }
    *static_cast<Color*>(value) = c;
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
PLAIN(float, Float)
PLAIN(std::string, Text)
#undef PLAIN

#define CUSTOM(T, WHAT, PARSE, PRINT) const Kind* KindOf(Is<T>) { \
    static const Kind k{.shape = Kind::Custom, .size = sizeof(T), .parse = PARSE, .print = PRINT, \
        .copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }, .expects = WHAT}; \
    return &k; }
CUSTOM(Vec2, "two numbers: [x y]",
    [](void* v, const Data& d) { return ParseFloats<2>(static_cast<float*>(v), d); },
    [](const void* v) { auto& p = *static_cast<const Vec2*>(v); return "[" + Print(p.x) + " " + Print(p.y) + "]"; })
CUSTOM(Vec3, "two or three numbers: [x y z]",
    [](void* v, const Data& d) { return ParseFloats<3>(static_cast<float*>(v), d, 2); },
    [](const void* v) { auto& p = *static_cast<const Vec3*>(v); return "[" + Print(p.x) + " " + Print(p.y) + " " + Print(p.z) + "]"; })
CUSTOM(Color, "a colour: #rrggbb, #rrggbbaa, [r g b a] or a name of the palette", ParseColor,
    [](const void* v) { auto& c = *static_cast<const Color*>(v); return "[" + Print(c.r) + " " + Print(c.g) + " " + Print(c.b) + " " + Print(c.a) + "]"; })
CUSTOM(Rect, "four numbers: [x y width height]",
    [](void* v, const Data& d) { return ParseFloats<4>(static_cast<float*>(v), d); },
    [](const void* v) { auto& r = *static_cast<const Rect*>(v); return "[" + Print(r.x) + " " + Print(r.y) + " " + Print(r.width) + " " + Print(r.height) + "]"; })
#undef CUSTOM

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
    static auto& kinds = *new std::deque<Kind>;           // as long as the process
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

void LoadRecord(void* record, const TypeInfo& type, const Data& data, Loader& loader) {
    auto load = [&](const Field& f, const Data& value) {
        void* at = static_cast<char*>(record) + f.offset;
        LoadValue(at, *f.kind, value, loader);
        double n = f.kind->shape == Kind::Float ? *static_cast<float*>(at) : f.kind->shape == Kind::Int ? *static_cast<int*>(at) : f.min;
        if (n >= f.min && n <= f.max) return;
        loader.Complain(value, f.name + " lies between " + Print(f.min) + " and " + Print(f.max) + ", not " + value.text);
        n = n < f.min ? f.min : f.max;
        if (f.kind->shape == Kind::Float) *static_cast<float*>(at) = float(n); else *static_cast<int*>(at) = int(n);
    };
    if (data.kind == Data::List) {                        // [9 12]: the first fields, in their order
        for (size_t i = 0; i < data.items.size(); i++) {
            if (i >= type.fields.size() || type.fields[i].runtime) return loader.Complain(data, type.name + " has fewer fields than there are values here");
            load(type.fields[i], data.items[i].second);
        }
        return;
    }
    if (data.kind != Data::Record && data.text != "yes") return loader.Complain(data, type.name + " expects { ... }, not '" + data.text + "'");
    for (auto& [key, value] : data.items) {
        const Field* f = type.Find(key);
        if (f && !f->runtime) { load(*f, value); continue; }
        std::vector<std::string_view> names;
        for (auto& known : type.fields) if (!known.runtime) names.push_back(known.name);
        std::string all;
        for (auto n : names) (all += all.empty() ? "" : ", ") += n;
        std::string_view near = Closest(key, names);
        loader.Complain(value, type.name + " has no field '" + key + "'" + (near.empty() ? "; it has " + (all.empty() ? "none" : all) : "; did you mean '" + std::string(near) + "'?"));
    }
}

void LoadValue(void* v, const Kind& k, const Data& d, Loader& loader) {
    double n = 0;
    if ((k.shape == Kind::Int || k.shape == Kind::Float) && !ParseNumber(d.text, n))
        return loader.Complain(d, "a number is expected, not '" + d.text + "'");
    switch (k.shape) {
        case Kind::Bool:
            if (d.text == "yes" || d.text == "true") *static_cast<bool*>(v) = true;
            else if (d.text == "no" || d.text == "false") *static_cast<bool*>(v) = false;
            else loader.Complain(d, "yes or no is expected, not '" + d.text + "'");
            break;
        case Kind::Int: *static_cast<int*>(v) = n >= 2147483647. ? 2147483647 : n <= -2147483648. ? -2147483647 - 1 : int(n); break;
        case Kind::Float: *static_cast<float*>(v) = float(n); break;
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
            Thing* t = d.text.starts_with('@') ? loader.Inner(std::string_view(d.text).substr(1), k) : loader.Asset(d, k);
            if (t) k.aim(v, t);
            break;
        }
        case Kind::List: {
            if (d.kind != Data::List) return loader.Complain(d, "a list is expected: [...]");
            int count = int(d.items.size());
            char* first = static_cast<char*>(k.resize(v, count));
            for (int i = 0; i < count; i++) LoadValue(first + size_t(i) * k.item->size, *k.item, d.items[size_t(i)].second, loader);
            break;
        }
        case Kind::Maybe: {
            int one = d.kind == Data::Word && d.text == "none" ? 0 : 1;
            if (void* value = k.resize(v, one)) LoadValue(value, *k.item, d, loader);
            break;
        }
        case Kind::Record: LoadRecord(v, k.record(), d, loader); break;
        case Kind::Custom: if (!k.parse(v, d)) loader.Complain(d, std::string("expected ") + k.expects + (d.text.empty() ? "" : ", not '" + d.text + "'")); break;
    }
}

void CopyRecord(void* to, const void* from, const TypeInfo& type, Aim aim, void* context) {
    for (auto& f : type.fields)
        if (!f.runtime) CopyValue(static_cast<char*>(to) + f.offset, static_cast<const char*>(from) + f.offset, *f.kind, aim, context);
}

void CopyValue(void* to, const void* from, const Kind& k, Aim aim, void* context) {
    switch (k.shape) {
        case Kind::Bool: *static_cast<bool*>(to) = *static_cast<const bool*>(from); break;
        case Kind::Int: case Kind::Float: case Kind::Enum: std::memcpy(to, from, 4); break;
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
