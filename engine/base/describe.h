// One description per class: a class names its fields once, in its .cpp, and loading, saving, cloning, pool reset,
// validation and editors are plain code over that.
//
//     struct GapData { float startX = 0, endX = 2; void Describe(Fields& f); };      // in the header
//     void GapData::Describe(Fields& f) { FIELDS(startX, endX); }                    // in the .cpp
#pragma once
#include "engine/base/data.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/text.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

template <class T> struct Is {};                          // passes a type as an argument
struct TypeInfo;
class Loader;

// How values of one type are handled. A word before a colon names the types that use the member; the others leave it empty.
struct Kind {
    enum Shape { Bool, Int, Long, Float, Double, Text, Enum, Reference, List, Maybe, Record, Custom } shape;
    size_t size = 0;                                      // the bytes of one value
    const char* names = "";                               // Enum: "Straight, Homing = 4, Spread"
    Thing* (*target)(const void* ref) = nullptr;          // Reference: its current target, or nullptr
    bool (*aim)(void* ref, Thing* target) = nullptr;      // Reference: sets its target; false when that has another type
    bool asset = false;                                   // Reference: names an asset, not a part of a template
    const std::string& (*targetType)() = nullptr;         // Reference: the name of the type that fits, for messages
    const Kind* item = nullptr;                           // List, Maybe: the kind of their items
    void* (*resize)(void* list, int& count) = nullptr;    // List, Maybe: a negative count changes nothing; returns the first item and the count
    const TypeInfo& (*record)() = nullptr;                // Record: the description of its fields
    bool (*parse)(void* value, const Data&) = nullptr;    // Custom: false when the text doesn't fit `expects`
    std::string (*print)(const void* value) = nullptr;    // Custom: writes the value as `parse` reads it
    void (*copy)(void* to, const void* from) = nullptr;   // Custom: assigns one value to another
    const char* expects = "";                             // Custom: "a colour: #rrggbb or #rrggbbaa"
};

struct Field {
    std::string name;
    size_t offset;
    const Kind* kind;
    bool runtime;                                         // run-time state: shown, never loaded, saved or cloned
    float min = -Infinity, max = Infinity;
    bool editable = false;                                // a developer may change it while the game runs
    void (*set)(void* object, const void* value) = nullptr;   // an editor calls it, if there is one, instead of storing the value
    Field& Range(float low, float high) { min = low; max = high; return *this; }
    Field& Editable(decltype(set) setter = nullptr) { editable = true; set = setter; return *this; }
};

struct TypeInfo {
    using Check = void (*)(const void* object, const Data& text, Loader& loader);
    std::string name;
    std::vector<Field> fields;
    std::vector<Check> checks;
    const Field* Find(std::string_view name) const;
};

// Handed to Describe, which names every field once.
class Fields {
public:
    Fields(TypeInfo& type, void* sample) : _type(type), _sample(static_cast<char*>(sample)) {}
    template <class... F> void Add(bool runtime, const char* names, F&... fields);
    Field& operator[](std::string_view name);             // finds a field by its name, to say more about it: f["count"].Range(0, 500)
    // A word of the authoring text that sets several fields at once: its parser gets the whole object.
    void Word(const char* name, const char* expects, bool (*parse)(void* object, const Data&));
    void Check(TypeInfo::Check check) { _type.checks.push_back(check); }   // called when all fields are loaded, to report words that don't fit the others
private:
    void One(bool runtime, const char*& names, void* field, const Kind* kind);   // cuts the next name off "a, b, c"
    TypeInfo& _type;
    char* _sample;
};
#define FIELDS(...) f.Add(false, #__VA_ARGS__, __VA_ARGS__)      // authored or stored: loaded, saved, cloned, reset, edited
#define SHOW(...) f.Add(true, #__VA_ARGS__, __VA_ARGS__)         // run-time state, for the developer menu and the playtest
#define ENUM(E, ...) enum class E : int { __VA_ARGS__ }; inline const char* NamesOf(E) { return #__VA_ARGS__; }

// A kind with its own parser and printer, given as lambdas without captures: see Align.
template <class T, class Parse, class Print> Kind CustomKind(const char* expects, Parse, Print) {
    return {.shape = Kind::Custom, .size = sizeof(T),
        .parse = [](void* value, const Data& d) -> bool { return Parse()(*static_cast<T*>(value), d); },
        .print = [](const void* value) -> std::string { return Print()(*static_cast<const T*>(value)); },
        .copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
        .expects = expects};
}

// Resolves references and reports errors while values are loaded.
class Loader {
public:
    virtual ~Loader() = default;
    virtual Thing* Inner(const Data& name, const Kind& reference) = 0;   // finds "@name" in the same template
    virtual Thing* Asset(const Data& name, const Kind& reference) = 0;   // finds an asset by its name, or builds one that is defined inline
    virtual void Complain(const Data& at, const std::string& what) = 0;
};

void LoadValue(void* value, const Kind& kind, const Data& data, Loader& loader);
void LoadRecord(void* record, const TypeInfo& type, const Data& data, Loader& loader);

// Copies a value. `aim` may redirect references; without it they are copied unchanged.
using Aim = Thing* (*)(Thing* from, void* context);
void CopyValue(void* to, const void* from, const Kind& kind, Aim aim = nullptr, void* context = nullptr);
void CopyRecord(void* to, const void* from, const TypeInfo& type, Aim aim = nullptr, void* context = nullptr);
void CopyPlainFields(void* to, const void* from, const TypeInfo& type);   // copies no references to parts of a template, and no lists with references

// Named colours for the authoring text, like `cyan` or `cyan/50` (half transparent).
void NameColor(const std::string& name, const Color& color);
Color NamedColor(const std::string& name);                // white when there is none

std::string EnumName(const char* names, int value);       // the number itself when it has no name
std::optional<int> EnumValue(const char* names, std::string_view name);
template <class E> requires std::is_enum_v<E> std::string EnumName(E value) { return EnumName(NamesOf(value), int(value)); }

// ---- from here on: the Kind of each type ----

TypeInfo MakeTypeInfo(const char* mangledName, void (*describe)(TypeInfo&));
// Fields are found by their offset from the Thing, so that has to be at the start of the object.
template <class T> constexpr bool StartsAsThing = [] {
    if constexpr (!std::is_base_of_v<Thing, T>) return true;
    else {
        T* place = std::allocator<T>().allocate(1);       // no object is made there
        const bool same = static_cast<void*>(static_cast<Thing*>(place)) == static_cast<void*>(place);
        std::allocator<T>().deallocate(place, 1);
        return same;
    }
}();
template <class T> const TypeInfo& TypeInfoOf() {         // built on first use from a default object
    static_assert(StartsAsThing<T>, "name Component or Asset first among the bases, and interfaces after it");
    static const TypeInfo type = MakeTypeInfo(typeid(T).name(), [](TypeInfo& t) {
        auto sample = std::make_unique<T>();
        Fields f(t, static_cast<void*>(sample.get()));
        sample->Describe(f);
    });
    return type;
}

class Asset;
const Kind* KindOf(Is<bool>);
const Kind* KindOf(Is<int>);
const Kind* KindOf(Is<int64_t>);
const Kind* KindOf(Is<float>);
const Kind* KindOf(Is<double>);
const Kind* KindOf(Is<std::string>);
const Kind* KindOf(Is<Vec2>);
const Kind* KindOf(Is<Vec3>);
const Kind* KindOf(Is<Rect>);
const Kind* KindOf(Is<Color>);
template <class T> const Kind* KindOf(Is<Ref<T>>) {
    static const Kind k{.shape = Kind::Reference, .size = sizeof(Ref<T>),
        .target = [](const void* r) -> Thing* { return dynamic_cast<Thing*>(static_cast<const Ref<T>*>(r)->get()); },
        .aim = [](void* r, Thing* to) { T* fit = dynamic_cast<T*>(to); if (to && !fit) return false; *static_cast<Ref<T>*>(r) = fit; return true; },
        .asset = std::is_base_of_v<Asset, T>, .targetType = TypeName<T>};
    return &k;
}
template <class T> const Kind* KindOf(Is<T>) {
    if constexpr (std::is_enum_v<T>) {
        static_assert(sizeof(T) == sizeof(int));
        static const Kind k{.shape = Kind::Enum, .size = sizeof(T), .names = NamesOf(T())};
        return &k;
    } else {
        static const Kind k{.shape = Kind::Record, .size = sizeof(T), .record = TypeInfoOf<T>};
        return &k;
    }
}
template <class T> const Kind* KindOf(Is<std::vector<T>>) {
    static const Kind k{.shape = Kind::List, .size = sizeof(std::vector<T>), .item = KindOf(Is<T>()), .resize = [](void* list, int& count) -> void* {
        auto& v = *static_cast<std::vector<T>*>(list);
        if (count >= 0) v.resize(size_t(count));
        count = int(v.size());
        return v.data();
    }};
    return &k;
}
template <class T> const Kind* KindOf(Is<std::optional<T>>) {
    static const Kind k{.shape = Kind::Maybe, .size = sizeof(std::optional<T>), .item = KindOf(Is<T>()), .resize = [](void* maybe, int& count) -> void* {
        auto& m = *static_cast<std::optional<T>*>(maybe);
        if (count > 0 && !m) m.emplace();
        if (count == 0) m.reset();
        count = m.has_value();
        return m ? &*m : nullptr;
    }};
    return &k;
}

template <class... F> void Fields::Add(bool runtime, const char* names, F&... fields) {
    (One(runtime, names, &fields, KindOf(Is<F>())), ...);
}
